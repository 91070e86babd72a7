// This area has no operations of its own: the member's are in `member/user`, balance transfers in `user/transfer`.
export {}
