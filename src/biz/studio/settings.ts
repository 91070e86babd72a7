// The studio's build settings (see .env.example). They stand apart from `tamsel/config`, which the first script holds.
const settings = import.meta.env

/** Pelvanto, the operator's shopping mini program, which hands over promotion tasks. */
export const TASK_MINI_PROGRAM_APP_ID: string = settings.VITE_TASK_MINI_PROGRAM_APP_ID ?? 'wx00000000pelvanto'
export const NOTE_HOST: string = settings.VITE_NOTE_HOST ?? 'notes.example'
export const NOTE_SHORT_LINK_HOST: string = settings.VITE_NOTE_SHORT_LINK_HOST ?? 'notelink.example'
/** The operator's own names, which are taken out of the names of models. */
export const BRAND_WORDS: string[] = (settings.VITE_BRAND_WORDS ?? 'Tavrin,TavAI').split(',').filter(Boolean)
