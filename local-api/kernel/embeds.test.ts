/*
 * Asks the oEmbed route of a fresh server for the player of an address, and checks the frame that
 * it answers with.
 */
import { expect, test } from "vitest";
import { OEMBED_PATH } from "./embeds.ts";
import { createApi } from "../server.ts";

const ask = (url: string) => createApi().request(`${OEMBED_PATH}?${new URLSearchParams({ url })}`);

// The extra parameters before and after the video's id show that only the id survives.
test.each([
  ["https://youtube.com/shorts/abc-def?feature=share", "https://www.youtube.com/embed/abc-def"],
  ["https://www.youtube.com/watch?t=4&v=abc", "https://www.youtube.com/embed/abc"],
  ["https://youtu.be/abc?si=1", "https://www.youtube.com/embed/abc"],
  ["https://vimeo.com/76979871", "https://player.vimeo.com/video/76979871"],
])("%s is played by %s", async (page, player) => {
  expect((await (await ask(page)).json()).html).toContain(`<iframe src="${player}"`);
});

test("only a secure address gets a player, and it can't leave its attribute", async () => {
  // No known site matches, so the address itself is framed, with its quotes escaped.
  expect(await (await ask('https://video.example/"onload="run()')).json()).toMatchObject({
    html: expect.stringContaining('<iframe src="https://video.example/&quot;onload=&quot;run()"'),
  });
  expect((await ask("javascript:run()")).status).toBe(404);
});
