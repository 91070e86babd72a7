/**
 * `window.MrwDirectBridge`: the host's Android class. Its methods take nothing but texts ("3" for 3) and answer at once.
 * Work that takes longer is started by one method and polled by another.
 */

/** The JSON text of these fields, or the record itself. */
type JsonOf<Fields> = string | Fields

/** What failed has a `message` for the user. */
type Done = JsonOf<{ ok: boolean; code?: string; message?: string }>

/** "found" is false for an unknown id. The result is there once the work is "ready". */
type Job<Result> = JsonOf<{ found: boolean; ready: boolean; result?: JsonOf<Result> }>

/** A copy in the app's cache, which the app deletes after use. */
interface CachedPicture {
  path: string
  name?: string
  size?: number
  mimeType?: string
}

interface NoPicture {
  /** "GALLERY_CANCELLED" or "CAMERA_CANCELLED" when the user backed out; that is no fault, and says nothing. */
  code: string
  /** For the user. */
  message?: string
}

/** A host may lack any of them; what then fails is said here. The app makes a new id for each call. */
export interface DirectBridge {
  /**
   * A host event with its payload in JSON: all of them without `sendEvent`, and a face check that `sendEvent` answers
   * with "DIRECT_REQUIRED". Work that takes long gets the code "ACCEPTED", and is polled by the payload's `requestId`.
   */
  invoke?(event: string, payload: string): JsonOf<object>
  /** Of "ad.rewarded.show". */
  poll?(requestId: string): Job<object>
  /** Of "realname.metaInfo" and "realname.verify". */
  pollRealname?(event: string, requestId: string): Job<object>

  /** The phone's gallery for most pages. Without it the web view's own chooser opens. */
  pickImages?(requestId: string, count: string): Done
  pollPickedImages?(requestId: string): Job<{ files: CachedPicture[] } | NoPicture>
  /** The same for uploads, and the only gallery for the member's own picture. */
  startPortraitGallery?(requestId: string, count?: string): Done
  pollPortraitGallery?(requestId: string): Job<{ files: CachedPicture[] } | NoPicture>
  /** The camera that faces the user. A member cannot photograph themselves without it. */
  startPortraitCamera?(requestId: string): Done
  pollPortraitCamera?(requestId: string): Job<({ ok: true } & CachedPicture) | NoPicture>

  /** A success must name its `uri`, or counts as a failure. Without the method `VoltaraFiles.saveToAlbum` is asked. */
  saveMediaToGallery?(
    requestId: string,
    path: string,
    mediaType: string,
  ): JsonOf<{ ok: boolean; uri?: string; message?: string }>
  /** Without it `VoltaraFiles.remove` is asked. */
  deleteCachedImage?(path: string): Done

  /** Measures a downloaded package. Without these four, no new app is installed. `verifyApk` is never called. */
  startFileVerification?(verificationId: string, path: string, size: string, sha256: string): Done
  pollFileVerification?(verificationId: string): Job<{ ok: boolean; actualSize: number; actualSha256: string }>
  verifyApk?(): unknown
  /**
   * Opens the system's installer. "AUTHORIZATION_REQUIRED" asks the user to allow it first; with "URI_MAPPING_FAILED"
   * the browser downloads the package.
   */
  installVerifiedApk?(verificationId: string, path: string, size: string, sha256: string): Done
}

export type BridgeMethod = keyof DirectBridge
