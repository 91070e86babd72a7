/** The two API bases. Either can be switched off with the `setHostOnline` control. */
export const API_HOSTS = ['api.voltara.example', 'api2.voltara.example'] as const
export const API_PATH = '/app-api'
export const PICTURE_HOST = 'img.voltara.example'
