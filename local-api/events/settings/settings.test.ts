/*
 * Checks the event settings from both sides: an organiser changes them through the API, then a
 * buyer posts the shop's form. Event 101 serves for the shop tests, and ticket type 202 is what
 * the buyer asks for. Results are read from where they would show: the ledger, the page's text,
 * the last message sent or the API's answer.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { salesOf } from "../../sales/ledger.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { toApiTime } from "../../times.ts";

test("a protected event sells only with a password that hasn't expired", async () => {
  const api = signIn(USERS.owner);
  await api.patch("events/101", { flagPasswordProtected: true });
  const expires_at = toApiTime(new Date(+api.world.now() + DAY));
  await api.post("event/101/passwords", { password: "encore", expires_at });
  // Judges a purchase by whether the ledger gained an order, so a refusal counts as such whatever
  // the page says.
  async function buys(accessPassword: string) {
    const before = salesOf(api.world, "101").orders.length;
    const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "1", accessPassword });
    await api.app.request("/_outside/shop/event/winter-lights-opening-night", { method: "POST", body });
    return salesOf(api.world, "101").orders.length > before;
  }

  // "soundcheck" belongs to event 102, so its refusal also shows that a password opens no event
  // but its own.
  expect([await buys("soundcheck"), await buys("encore")]).toEqual([false, true]);
  // The password was set to expire after one day; two days on, the same text must fail.
  api.world.clock.advance(2 * DAY);
  expect(await buys("encore")).toBe(false);
  // Reading the passwords takes the right to manage the event, which this user lacks.
  expect((await api.as(USERS.stats).get("events/101/relationships/passwords")).status).toBe(403);
});

test("an event that sells by invitation only refuses everybody else", async () => {
  const api = signIn(USERS.owner);
  await api.patch("events/101", { flagInvitationsOnly: true });
  // The form does carry an invitation, so this covers an unknown one rather than a missing one.
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "1", invitation: "made-up" });
  const answer = await api.app.request("/_outside/shop/event/winter-lights-opening-night", { method: "POST", body });
  expect(await answer.text()).toContain("by invitation only");
});

test("a buyer has to accept the agreement, and gets the organiser's words with the tickets", async () => {
  const api = signIn(USERS.owner);
  await api.patch("events/101", {
    customEventTermsHtml: {
      mainLabel: "I accept the {SECTION: Rules}",
      htmlArray: [{ label: "Rules", html: "No glass" }],
    },
    confirmationEmailText: "<p>Dress warmly</p>",
    confirmationEmailReplyTo: "box@lanternhall.example",
  });
  function buy(agrees: string) {
    const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "1", agrees });
    return api.app.request("/_outside/shop/event/winter-lights-opening-night", { method: "POST", body });
  }

  // The placeholder {SECTION: Rules} comes out as the section's label in the text shown to the
  // buyer.
  expect(await (await buy("")).text()).toContain("I accept the Rules");
  // A refused purchase must not send the confirmation, so this has to run before the successful
  // one.
  expect(lastMessageTo(api.world, "robin@post.example")).toBeUndefined();
  await buy("on");
  expect(lastMessageTo(api.world, "robin@post.example")).toMatchObject({
    html: "<p>Dress warmly</p>",
    replyTo: "box@lanternhall.example",
  });
});

test("an event sells on a platform only once its brand does", async () => {
  const api = signIn(USERS.owner);
  // Revision 0 fits all three calls: the refused pause stores nothing, and the brand's switch
  // counts its revisions apart from the event's.
  const change = { platformId: "juniper", revision: 0 };
  const pause = () => api.post("events/101/selling-channels", { ...change, action: "pause" });
  expect((await pause()).body).toMatchObject({ code: "brand_not_selling" });

  await api.post("brands/10/selling-channels", { ...change, action: "turn_on" });
  // The event's own first change gives revision 1; the brand's switch is at 1 too, but isn't what
  // is reported here.
  expect((await pause()).data).toContainEqual(
    expect.objectContaining({ platformId: "juniper", brandSelling: true, paused: true, revision: 1 }),
  );
});
