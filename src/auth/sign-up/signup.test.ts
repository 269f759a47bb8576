/*
 * Checks the pure rules and answer readers of sign-up and invitations without rendering a page.
 * Texts come from the real "auth" catalogue, so the expected messages are the English ones a
 * person sees.
 */
import { expect, test, vi } from "vitest";
import { loadTexts } from "@/test/texts";
import { resolveInvitationType } from "../invitations/invitation";
import { requestSignupCode } from "./signup";
import { validateSignupStart } from "./signup-start";
import { addInvitations, validateInvitations } from "./team-invitations";

const t = (await loadTexts(["auth"])).getFixedT(null, "auth");

// The rows cover an empty answer, numbers out of range and a number sent as text. A wait of -5
// falls back to 60, and an expiry of 0 becomes undefined.
test.each([
  [{}, { codeSent: true, resendAfter: 60, expiresIn: undefined }],
  [
    { resendAfter: -5, expiresIn: 0, codeSent: false },
    { codeSent: false, resendAfter: 60, expiresIn: undefined },
  ],
  [
    { resendAfter: "30", expiresIn: 600 },
    { codeSent: true, resendAfter: 30, expiresIn: 600 },
  ],
])("a code request answered with %j", async (attributes, read) => {
  vi.stubGlobal("fetch", async () => Response.json({ data: { attributes } }));
  expect(await requestSignupCode({ data: {} })).toEqual(read);
});

test("only somebody who is after tickets needs no address", () => {
  // `toEqual` ignores keys whose value is undefined, so `{}` here means that no field has an
  // error.
  expect(validateSignupStart({ best_describe: "3", email: "" }, t)).toEqual({});
  expect(validateSignupStart({ best_describe: "1", email: "a@b" }, t)).toEqual({
    email: "Please enter a valid email address",
  });
});

test("pasted addresses become rows once each, and what is no address stays in the field", () => {
  const { rows, rest } = addInvitations([{ email: "a@b.example", role: "admin" }], "A@b.example; oops,\nc@d.example");
  expect([rows.map(({ email }) => email), rest]).toEqual([["a@b.example", "c@d.example"], "oops"]);
  // The first row already had a role, while the pasted one starts without and must have one
  // picked.
  expect(validateInvitations(rows, t)).toEqual([{}, { role: "Required" }]);
  expect(validateInvitations([], t)).toBe("Required");
});

// Without a type the token's length decides, with the boundary between 10 and 11 characters. A
// given type overrides the length, in both directions.
test.each([
  [10, undefined, "generic"],
  [11, undefined, "direct"],
  [40, "generic", "generic"],
  [5, "personal", "direct"],
])("an invitation with a token of %i characters and the type %j is %s", (length, invitationType, type) => {
  expect(resolveInvitationType("x".repeat(length), { invitation: { invitationType } })).toBe(type);
});
