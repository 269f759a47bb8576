/*
 * Runs askForPasskey against a stubbed fetch and credentials API, and checks that the browser gets
 * the challenge and ids as bytes and the other options unchanged.
 */
import { expect, test, vi } from "vitest";
import { askForPasskey } from "./passkey-service";

test("the browser is asked with all options, also where they come as a resource's attributes", async () => {
  const known = { id: "BAUG", type: "public-key" };
  const attributes = { challenge: "AQID", rpId: "kestrune.example", allowCredentials: [known] };
  vi.stubGlobal("fetch", async () => Response.json({ data: { type: "passkey-options", attributes } }));
  const get = vi.fn(async (_: CredentialRequestOptions) => null);
  vi.stubGlobal("navigator", { credentials: { get } });
  // The name has to exist, because askForPasskey tests the credential with instanceof, which
  // throws on an undefined class.
  vi.stubGlobal("PublicKeyCredential", class {});
  expect(await askForPasskey()).toBeNull();
  expect(get.mock.calls[0]?.[0].publicKey).toMatchObject({
    ...attributes,
    challenge: new Uint8Array([1, 2, 3]),
    allowCredentials: [{ ...known, id: new Uint8Array([4, 5, 6]) }],
  });
});
