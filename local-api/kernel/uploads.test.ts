import { Hono } from "hono";
import { expect, test } from "vitest";
import { SESSION } from "../api.ts";
import { addUploadRoutes } from "./uploads.ts";
import { World } from "../world.ts";

test("a file posted with its signed form is served, any other refused", async () => {
  const world = new World();
  const session = world.sessions.create({ userId: "1", pendingTwoFactor: false });
  const app = new Hono();
  addUploadRoutes({ app, world });

  const asked = await app.request("/api/uploads", {
    method: "POST",
    headers: { [SESSION]: session.id },
    body: JSON.stringify({ filename: "été 1.txt" }),
  });
  const form = (await asked.json()) as Record<"key" | "signature" | "url" | "dest", string>;
  const post = (signature: string) => {
    const body = new FormData();
    body.append("key", form.key);
    body.append("signature", signature);
    body.append("file", new File(["doors at seven"], "x.txt", { type: "text/plain" }));
    return app.request(form.url, { method: "POST", body });
  };

  expect((await post("forged")).status).toBe(403);
  expect((await post(form.signature)).status).toBe(200);
  expect((await post(form.signature)).status).toBe(403);
  expect(await (await app.request(form.dest)).text()).toBe("doors at seven");
});
