/*
 * Checks what an editor gets for a pasted address or a picture, with the global fetch replaced by
 * a canned answer. The spies are restored after each test, while the texts and the service's
 * address are set once for all: the fallback message is compared in its translated form, and the
 * player is asked for only where an address is set.
 */
import { afterEach, expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { appConfig } from "../config";
import { resolveMedia, uploadEditorImage } from "./editor-media";

await loadTexts();
appConfig.OEMBED_URL = "https://embeds.example/oembed";
afterEach(() => void vi.restoreAllMocks());

const answerWith = (body: object, status = 200) =>
  vi.spyOn(globalThis, "fetch").mockImplementation(async () => Response.json(body, { status }));

test("a short video needs no service, and its address can't leave the attribute", async () => {
  const fetch = answerWith({});
  // The quotes come out as %22, so src stays one attribute and no onload begins after it.
  const html = await resolveMedia('video.example/shorts/a"onload="run()');
  expect(html).toContain('src="https://video.example/embed/a%22onload=%22run()"');
  expect(fetch).not.toHaveBeenCalled();
});

test("the service's player loses its wrappers; without one nothing is inserted", async () => {
  const style = "top: 0; left: 0; width: 100%; height: 100%; position: absolute; border: 0;";
  answerWith({ html: `<div><div><iframe style="${style}"></iframe></div></div>` });
  expect(await resolveMedia("https://music.example/track")).toBe(
    '<p><iframe style="height: 326px; width: 580px; border: 0; background: black;"></iframe></p>',
  );
  vi.spyOn(console, "error").mockImplementation(() => {});
  answerWith({ html: "<a>No player</a>" });
  expect(await resolveMedia("https://music.example/track")).toBe("");
});

test("a failed picture names the answer's status when there is one", async () => {
  const file = new File([], "poster.png");
  const fetch = answerWith({}, 403);
  await expect(uploadEditorImage(file)).rejects.toThrow("HTTP Error: 403");
  // A TypeError carries no status, so the message falls back to the translated text.
  fetch.mockRejectedValue(new TypeError("Failed to fetch"));
  await expect(uploadEditorImage(file)).rejects.toThrow("We couldn't upload the image.");
});
