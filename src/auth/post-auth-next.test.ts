/*
 * Checks which destinations survive a sign-in: those outside the application give way to the
 * fallback, those inside are carried along, and an invitation's token goes with them.
 */
import { expect, test } from "vitest";
import { invitationTokenOf, readPostAuthNext, signInUrlForLocation, withPostAuthNext } from "./post-auth-next";

// %5C is a backslash, which browsers treat as a slash here, so the last query would lead to
// another host.
test.each([
  "",
  "?next=",
  "?next=//elsewhere.example",
  "?next=https://elsewhere.example",
  "?next=/%5Celsewhere.example",
])("the query %j leads nowhere but to the fallback, and is not carried on", (search) => {
  expect(readPostAuthNext(search, "/home")).toBe("/home");
  expect(withPostAuthNext("/signin", search)).toBe("/signin");
});

// The fragment has to stay last, and its question mark must not be taken for the start of a query.
// A next that the link already has is kept.
test.each([
  ["/welcome/sign-in", "/welcome/sign-in?next=%2Fevents"],
  ["/a?x=1#part?y", "/a?x=1&next=%2Fevents#part?y"],
  ["/a?next=%2Fown", "/a?next=%2Fown"],
])("the destination is carried onto %s", (link, carried) => {
  expect(withPostAuthNext(link, "?next=/events")).toBe(carried);
});

test("the sign-in link of a page returns there, with its invitation", () => {
  expect(signInUrlForLocation({ pathname: "/x", search: "?y=1" })).toBe("/signin?next=%2Fx%3Fy%3D1");
  // The token a&b travels twice, as invitationToken and escaped once more inside next, and has to
  // come out whole from both.
  const link = signInUrlForLocation({ pathname: "/invitation", search: "?token=a%26b" });
  const search = link.slice(link.indexOf("?"));
  expect(invitationTokenOf(search)).toEqual({ invitationToken: "a&b" });
  expect(readPostAuthNext(search)).toBe("/invitation?token=a%26b");
  expect(invitationTokenOf("?invitationToken=")).toEqual({});
});
