import { setStorage } from '@/kit/storage'
import { recall } from '../memory'

// The phone has been used before, also when it plays a plain browser. With "firstStart" the app has to ask.
if (!recall('firstStart', false)) setStorage('privacy-consent', true)
