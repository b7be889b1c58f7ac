import { expect, test } from "vitest";
import { readVideoPage } from "./readVideoPage";

test("a video's page tells its title, its channel and all of its description", () => {
  const details = { title: 'A "real" soup', shortDescription: "Peas\nhttps://soups.example", author: "Ann" };
  const page = `<meta property="og:image" content="https://i.example/1.jpg">
    <script>var data = {"videoDetails":${JSON.stringify(details)},"other":{"title":"x"}};</script>`;
  expect(readVideoPage(page)).toEqual({
    title: details.title,
    descriptionText: details.shortDescription,
    channelName: "Ann",
    thumbnailUrl: "https://i.example/1.jpg",
  });
  expect(readVideoPage("<title>Before you continue</title>")).toBeUndefined();
});
