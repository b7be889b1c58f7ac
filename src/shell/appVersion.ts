/** Which application wrote a file that people keep. */
export const APP_VERSION = "0.1.0";
