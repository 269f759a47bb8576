import { expect, test, vi } from "vitest";
import { askForPasskey } from "./passkey-service";

test("the browser is asked with all options, also where they come as a resource's attributes", async () => {
  const attributes = { challenge: "AQID", rpId: "kestrune.example", userVerification: "required" };
  vi.stubGlobal("fetch", async () => Response.json({ data: { type: "passkey-options", attributes } }));
  const get = vi.fn(async (_: CredentialRequestOptions) => null);
  vi.stubGlobal("navigator", { credentials: { get } });
  vi.stubGlobal("PublicKeyCredential", class {});
  expect(await askForPasskey()).toBeNull();
  expect(get.mock.calls[0]?.[0].publicKey).toMatchObject({ ...attributes, challenge: new Uint8Array([1, 2, 3]) });
});
