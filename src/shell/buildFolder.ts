/** Where the build puts the page's files. */
export const BUILD_FOLDER = "/build/";
/** Names in here change with their content, so that a stored file is never stale. */
export const STATIC_BUILD_PREFIX = `${BUILD_FOLDER}static/`;
export const CHUNK_FOLDER = `${STATIC_BUILD_PREFIX}chunks/`;
