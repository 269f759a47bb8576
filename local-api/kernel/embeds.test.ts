import { expect, test } from "vitest";
import { OEMBED_PATH } from "./embeds.ts";
import { createApi } from "../server.ts";

const ask = (url: string) => createApi().request(`${OEMBED_PATH}?${new URLSearchParams({ url })}`);

test("only a secure address gets a player, and it can't leave its attribute", async () => {
  expect(await (await ask('https://video.example/"onload="run()')).json()).toMatchObject({
    html: expect.stringContaining('<iframe src="https://video.example/&quot;onload=&quot;run()"'),
  });
  expect((await ask("javascript:run()")).status).toBe(404);
});
