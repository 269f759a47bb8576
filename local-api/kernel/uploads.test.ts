/*
 * Takes an upload from its signed form to the served file. The order of the posts matters, since a
 * successful one uses the signature up.
 */
import { expect, test } from "vitest";
import { signIn } from "../test-client.ts";

test("a file posted with its signed form is served, any other refused", async () => {
  const { app, ...api } = signIn();
  // The accent and the space check that an encoded name still leads back to the file.
  const { body: form } = await api.post("uploads", { filename: "été 1.txt" });
  const post = (signature: string) => {
    const body = new FormData();
    body.append("key", form.key);
    body.append("signature", signature);
    body.append("file", new File(["doors at seven"], "x.txt", { type: "text/plain" }));
    return app.request(form.url, { method: "POST", body });
  };

  expect((await post("forged")).status).toBe(403);
  expect((await post(form.signature)).status).toBe(200);
  // The same form a second time.
  expect((await post(form.signature)).status).toBe(403);
  expect(await (await app.request(form.dest)).text()).toBe("doors at seven");
});
