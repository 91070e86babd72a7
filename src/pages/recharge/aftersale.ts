export const HANDLING_NOTE = '提交工单后，工作日时间当日处理，非工作日延迟处理，提交后，可在该页面查看处理结果。'
