import { expect, test } from "vitest";
import { buildRecipeVideoEmbedUrl } from "./videoEmbed";

const PLAYER =
  "https://www.youtube-nocookie.com/embed/dQw4w9_-cQ?autoplay=1&controls=1&fs=1&iv_load_policy=3&playsinline=0&rel=0";

test.each([
  " https://youtu.be/dQw4w9_-cQ?t=10 ",
  "https://www.youtube.com/watch?list=x&v=dQw4w9_-cQ",
  "https://m.youtube.com/Shorts/dQw4w9_-cQ",
  "https://www.youtube-nocookie.com/embed/dQw4w9_-cQ",
  "see youtube.com/watch?v=dQw4w9_-cQ",
])("%j plays one and the same video", (link) => {
  expect(buildRecipeVideoEmbedUrl(link)).toBe(PLAYER);
});

test.each([
  "",
  "https://youtube.com/watch?v=short",
  "https://youtube.com/channel/dQw4w9_-cQ",
  "https://youtu.be/",
  "https://notyoutube.com/watch?v=dQw4w9_-cQ",
  "notyoutube.com/watch?v=dQw4w9_-cQ",
  "https://youtube.com.example/watch?v=dQw4w9_-cQ",
  'https://youtu.be/"><script>',
])("%j is no video to play here", (link) => {
  expect(buildRecipeVideoEmbedUrl(link)).toBe("");
});
