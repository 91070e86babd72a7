/**
 * Builds the path of a picture from its bare file name, extension included.
 */
export const quantumPicture = (file: string) => `/pages/quantum/static/quantum/${file}`
