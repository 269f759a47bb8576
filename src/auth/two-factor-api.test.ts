/*
 * Feeds made-up server answers to the two-factor requests through a stubbed `fetch` and checks
 * what callers get. Translations are initialised first, as the fallback messages are looked up
 * while a request function runs.
 */
import i18next from "i18next";
import { expect, test, vi } from "vitest";
import { loadCatalogue } from "@/i18n/catalogues";
import {
  createAuthenticatorSetup,
  fetchTwoFactorStatus,
  savePhoneNumber,
  sendPhoneVerificationCode,
} from "./two-factor-api";

await i18next.init({ lng: "en-GB", resources: { "en-GB": { auth: await loadCatalogue("en-GB", "auth") } } });

const answerWith = (body: object, status = 200) => vi.stubGlobal("fetch", async () => Response.json(body, { status }));
const attributes = (values: object) => ({ data: { attributes: values } });

test.each([
  ["1", 1],
  [2, 0],
  ["on", 0],
  [undefined, 0],
])("the status %j reads as %i", async (status, read) => {
  // The other fields are mistyped on purpose: a numeric phone reads as empty, 1 as true, and the
  // missing flag as false.
  answerWith(attributes({ status, phone: 447, phoneVerified: 1 }));
  expect(await fetchTwoFactorStatus()).toMatchObject({
    status: read,
    phone: "",
    phoneVerified: true,
    smsAvailable: false,
  });
});

// The server's words are used if they are not blank. The last row shows that a 200 without
// attributes is a failure as well.
test.each([
  [{ message: "Too short" }, 422, "Too short"],
  [{ message: "  " }, 422, "Could not save phone number"],
  [{ data: {} }, 200, "Could not save phone number"],
])("the answer %j (%i) fails with %j", async (body, status, message) => {
  answerWith(body, status);
  await expect(savePhoneNumber("1")).rejects.toThrow(message);
});

test("a set-up without its picture is no set-up, and an empty code is no code", async () => {
  answerWith(attributes({ secret: "ABC", devCode: "" }));
  await expect(createAuthenticatorSetup("secret")).rejects.toThrow("Could not generate authenticator setup");
  // `toStrictEqual` would notice a `devCode` key holding undefined, so the key itself must be
  // absent.
  expect(await sendPhoneVerificationCode()).toStrictEqual({ message: "Verification code sent" });
});
