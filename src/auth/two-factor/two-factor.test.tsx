/*
 * Drives the second-factor page against a simulated world whose sessions are put into the state
 * that each test needs. The tests follow an invitation through the second factor, a code entered
 * in another tab, session answers that arrive while the visitor is away, and a second factor
 * demanded in the middle of an edit. Several share openWaiting, which opens the page with a
 * waiting session, and returnToTab, which fires the event that makes the page ask for its session
 * again.
 */
import { act, screen, waitFor } from "@testing-library/react";
import { expect, test } from "vitest";
import { getCookie, SESSION_COOKIE, setCookie } from "@/kernel/api/cookies";
import { shownToasts } from "@/kit/popups/toast";
import { fill, openScreen, press } from "@/test/screen";
import { inviteToTeam, teamInvitationsOf } from "../../../local-api/auth/team-invitations";
import { USERS } from "../../../local-api/seed";
import { World } from "../../../local-api/world";

const { id: userId, email: ownEmail, twoFactorCode = "" } = USERS.admin;

// An invitation to somebody else's address stays pending and ends on its own page; one to the
// user's own address is accepted and leads to /events.
test.each([
  ["noor@newcomers.example", "pending", "/invitation"],
  [ownEmail, "accepted", "/events"],
])("after a second factor an invitation to %s is %s", async (email, status, path) => {
  const world = new World();
  const link = inviteToTeam(world, { resourceType: "event", resourceId: "102", role: "admin", email });
  // The page's address serves as a base, so a relative link can be parsed, too.
  const { searchParams } = new URL(link, location.href);
  const token = searchParams.get("token") ?? "";
  await openScreen(`/two-factor?${new URLSearchParams({ invitationToken: token, next: link })}`, {
    as: "visitor",
    world,
    // The cookie has to be there before the page opens, or the first session check would find no
    // sign-in that waits for a code.
    before: () => setCookie(SESSION_COOKIE, world.sessions.create({ userId, pendingTwoFactor: true }).id),
  });
  await fill({ Code: twoFactorCode });
  await press("Continue");
  await waitFor(() => expect(location.pathname).toBe(path));
  // The path alone doesn't show that the invitation's page lets the user decide, so its button is
  // awaited as well.
  if (status === "pending") await screen.findByRole("button", { name: "Join with this account" });
  expect(teamInvitationsOf(world).find(token)?.status).toBe(status);
});

async function openWaiting() {
  const world = new World();
  const session = world.sessions.create({ userId, pendingTwoFactor: true });
  const before = () => setCookie(SESSION_COOKIE, session.id);
  const opened = await openScreen("/two-factor?next=/events", { as: "visitor", world, before });
  // Once the field is there, the first session check is over, and a test can change the session
  // without racing it.
  await screen.findByLabelText("Code");
  return { ...opened, session };
}
const returnToTab = () => document.dispatchEvent(new Event("visibilitychange"));

test("a code that was entered in another tab lets this one in, too", async () => {
  const { world, session } = await openWaiting();
  // Changes only the server's side. The page learns of it when it asks again after returnToTab.
  world.sessions.change(session.id, { pendingTwoFactor: false });
  returnToTab();
  await waitFor(() => expect(location.pathname).toBe("/events"));
});

test("whoever comes back with the code can enter it, whatever the server says of the session until then", async () => {
  const { failNext, answerWith, sent, store, session } = await openWaiting();
  // Opening the page has asked for the session already, so the requests are counted from here.
  const asked = sent("GET /api/auth").length;
  const before = store.getState().auth;
  // The first return meets a refusal and the second an answer without a user; neither may change
  // the store or remove the cookie.
  failNext("GET /api/auth", { status: 401 });
  answerWith("GET /api/auth", { data: null });
  for (const times of [1, 2]) {
    returnToTab();
    await waitFor(() => expect(sent("GET /api/auth")).toHaveLength(asked + times));
    // A sent request hasn't been answered yet. Waiting for a timer inside act gives the store time
    // to change before it is compared.
    await act(() => new Promise((answered) => setTimeout(answered)));
    expect([store.getState().auth, getCookie(SESSION_COOKIE)]).toEqual([before, session.id]);
  }
  screen.getByLabelText("Code");
});

test("whoever is asked for the second factor on an open page enters it, and comes back to what was typed", async () => {
  const { world } = await openScreen("/event/103/details", { as: USERS.admin });
  await fill({ "Event Name": "Comedy Attic" });
  const session = getCookie(SESSION_COOKIE)!;
  world.sessions.change(session, { pendingTwoFactor: true });
  await press("Save Event");
  await fill({ Code: twoFactorCode });
  // Checked before the code is submitted: the refused save has led to the second factor with the
  // same cookie, and without a toast.
  expect([location.pathname, getCookie(SESSION_COOKIE), shownToasts()]).toEqual(["/two-factor", session, []]);
  await press("Continue");
  await waitFor(() => expect(location.pathname).toBe("/event/103/details"));
  expect(await screen.findByLabelText(/^Event Name/)).toHaveProperty("value", "Comedy Attic");
});
