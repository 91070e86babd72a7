export { type PayOutcome, pay } from './launcher'
