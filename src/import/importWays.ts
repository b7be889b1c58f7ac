/** The ways by which a recipe comes in from elsewhere, each with a dialog of its own. */
export type ImportWay = "web-search" | "recipe-url" | "youtube" | "recipe-document" | "photo-only" | "video-only";
