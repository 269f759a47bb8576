/*
 * Drives the seen store, the active walkthrough and its card together through rendered pages, with
 * a mocked HTTP client and fake timers. A test renders `Page`, moves the clock with `pass`, then
 * looks at the card, the posts and the local marks. The store and the active walkthrough are
 * module state that outlives a test, so the setup before each test has to put both back.
 */
import { act, cleanup, fireEvent, render, screen } from "@testing-library/react";
import type { ReactNode } from "react";
import { afterEach, beforeAll, beforeEach, expect, test, vi } from "vitest";
import { loadTexts, withTexts } from "@/test/texts";
import { BaseModal } from "../dialogs/BaseModal";
import { cancelWalkthrough, getActiveWalkthroughId, startWalkthrough } from "./active-walkthrough";
import { accountTwoFactorWalkthrough as security, dashboardHomeWalkthrough as home } from "./definitions/account";
import { eventInsightsWalkthrough as insights } from "./definitions/analytics";
import { connectWalkthroughs, hydrateWalkthroughSeen, isWalkthroughSeen } from "./seen-walkthroughs";
import { WalkthroughHost } from "./WalkthroughHost";
import { WalkthroughReplayButton } from "./WalkthroughReplayButton";
import { WalkthroughTrigger } from "./WalkthroughTrigger";

const wrapper = withTexts(await loadTexts(["walkthroughs"]));
const http = { get: vi.fn<() => Promise<{ data: unknown }>>(), post: vi.fn<() => Promise<unknown>>() };
/**
 * Nested twice because the client wraps the response body in `data`, and `readSeenIds` looks for
 * `data.seen` inside that body.
 */
const seen = (...ids: string[]) => ({ data: { data: { seen: ids } } });
/**
 * The async variant also lets promises settle between timers, which the wait for hydration needs;
 * `act` flushes the React updates that follow.
 */
const pass = (milliseconds: number) => act(() => vi.advanceTimersByTimeAsync(milliseconds));
/**
 * Gives null when nothing matches, so absence can be asserted. Without a name it matches whichever
 * dialog is open.
 */
const card = (name?: string) => screen.queryByRole("dialog", { name });
const press = (name: string) => fireEvent.click(screen.getByRole("button", { name }));

/**
 * The promise runs its executor at once, so `resolve` already holds the real function when the
 * object is returned.
 */
function lateAnswer() {
  let resolve = (_answer: { data: unknown }): void => undefined;
  const promise = new Promise<{ data: unknown }>((settle) => (resolve = settle));
  return { promise, resolve };
}

/**
 * The default user applies only to undefined. An explicit null stays null, which the store reads
 * as nobody signed in.
 */
function Page({ user = "7", children }: { user?: string | null; children?: ReactNode }) {
  const { welcome, manageEvents, eventsList } = home.anchors;
  return (
    <>
      <WalkthroughHost sessionOwnerId={user} />
      {[welcome, manageEvents, eventsList].map((anchor) => (
        <p key={anchor} data-walkthrough={anchor} />
      ))}
      {children}
    </>
  );
}
const trigger = <WalkthroughTrigger config={home} />;

beforeAll(async () => {
  // The card's module is fetched once, in real time.
  startWalkthrough(insights);
  render(<WalkthroughHost />, { wrapper });
  await screen.findByRole("dialog", {}, { timeout: 20_000 });
  cleanup();
}, 30_000);

// The order matters: the mocks must answer before anything loads, and storage is cleared last,
// because a change of identity removes only the walkthrough marks and would leave other keys
// behind.
beforeEach(async () => {
  vi.useFakeTimers();
  // Every element reports the same box of 200 by 40, so anchors have a size and a position without
  // real layout.
  vi.spyOn(Element.prototype, "getBoundingClientRect").mockReturnValue(new DOMRect(100, 100, 200, 40));
  http.get.mockReset().mockResolvedValue(seen());
  http.post.mockReset().mockResolvedValue({});
  connectWalkthroughs({ http, sessionCookie: () => "session" });
  cancelWalkthrough();
  // Moves the store to the empty identity. Otherwise user 7 of the last test would still be the
  // latest load, and the next `Page` would get that settled promise instead of a new request.
  await hydrateWalkthroughSeen(null);
  localStorage.clear();
});
afterEach(() => {
  cleanup();
  vi.useRealTimers();
  vi.restoreAllMocks();
});

// The 250 ms are the default `delayMs` of `useWalkthrough`. The card counts three steps because
// `Page` renders three of the anchors.
test("a first visit walks the anchors that are there, and the next visit starts nothing", async () => {
  const visit = render(<Page>{trigger}</Page>, { wrapper });
  await pass(250);
  expect(card("Welcome to your dashboard")?.textContent).toContain("1 of 3");
  press("Next");
  expect(card("Manage your events")).not.toBeNull();
  press("Back");
  expect(card("Welcome to your dashboard")).not.toBeNull();
  press("Next");
  press("Next");
  // Moving between steps marks nothing; only finishing does.
  expect(http.post).not.toHaveBeenCalled();
  press("Done");
  expect(card()).toBeNull();
  expect(http.post).toHaveBeenCalledExactlyOnceWith("me/walkthroughs/seen", { walkthrough_id: home.id });

  visit.unmount();
  render(<Page>{trigger}</Page>, { wrapper });
  await pass(1000);
  expect(card()).toBeNull();
  // The second visit has the same session and user, so hydration returns the load that is already
  // settled.
  expect(http.get).toHaveBeenCalledOnce();
});

// At 3000 ms the start delay is long over, but the walkthrough still waits for hydration. The
// answer arrives inside the 4000 ms limit, and the second wait goes to 6000 ms, past that limit.
test("what the user saw elsewhere stays away, however late the server says so, and can be replayed and left", async () => {
  const answer = lateAnswer();
  http.get.mockReturnValue(answer.promise);
  const openRow = vi.fn<() => void>();
  render(
    <Page>
      {trigger}
      <div role="presentation" onClick={openRow}>
        <WalkthroughReplayButton config={home} />
      </div>
    </Page>,
    { wrapper },
  );
  await pass(3000);
  answer.resolve(seen(home.id));
  await pass(3000);
  expect(card()).toBeNull();
  // `fill` copies the ids from the server into local storage.
  expect(localStorage.getItem(`__walkthrough_seen__:${home.id}`)).toBe("1");

  const replay = screen.getByRole("button", { name: "Take a tour" });
  act(() => replay.focus());
  fireEvent.click(replay);
  await pass(0);
  expect(document.activeElement).toBe(card());
  expect(openRow).not.toHaveBeenCalled();
  fireEvent.keyDown(document.activeElement!, { key: "Escape" });
  expect(card()).toBeNull();
  expect(document.activeElement).toBe(replay);
});

test("a dialog offers the tour of what is in it, and no other", async () => {
  render(
    <Page>
      {trigger}
      <BaseModal isOpen title="Two-factor" onClose={() => {}}>
        <p data-walkthrough={security.steps[0]!.id} />
        <WalkthroughTrigger config={security} />
      </BaseModal>
      <BaseModal isOpen title="Password" onClose={() => {}} />
    </Page>,
    { wrapper },
  );
  await pass(0);
  // `press` throws if several buttons match, so this also proves that neither the page nor the
  // second dialog offers a tour.
  press("Take a tour");
  expect(getActiveWalkthroughId()).toBe(security.id);
});

// A rejected request settles the load at once, so only the start delay of 250 ms counts. A silent
// one holds the start until the load gives up at 4000 ms.
test.each([
  ["fails", () => Promise.reject(new Error("offline")), 250],
  ["never answers", () => new Promise<never>(() => {}), 4000],
])("when the API %s, this browser's marks count", async (_, request, wait) => {
  http.get.mockImplementation(request);
  http.post.mockImplementation(request);
  render(<Page>{trigger}</Page>, { wrapper });
  await pass(wait);
  press("End the tour");
  await pass(0);
  // Ending the tour put the id into the loaded set and local storage, and neither depends on the
  // post succeeding.
  expect(startWalkthrough(home)).toBe(false);
});

// The cleanup in `useWalkthrough` cancels only if its own id is still the active one. That the
// card comes back on the second visit shows that cancelling left no mark.
test("leaving a page withdraws its walkthrough unseen, but not another that took its place", async () => {
  const { rerender } = render(<Page>{trigger}</Page>, { wrapper });
  await pass(250);
  rerender(<Page />);
  expect(card()).toBeNull();

  rerender(<Page>{trigger}</Page>);
  await pass(250);
  expect(startWalkthrough(insights, { skipIfActive: true })).toBe(false);
  expect(startWalkthrough({ id: "empty", steps: [] })).toBe(false);
  // Without `skipIfActive` this replaces the running walkthrough, so the cleanup on the next line
  // finds another id and leaves it alone.
  act(() => void startWalkthrough(insights));
  rerender(<Page />);
  // This one shows without its anchor.
  expect(card("Insights")).not.toBeNull();
  expect(isWalkthroughSeen(home.id)).toBe(false);
});

// After 2 seconds it is still waiting, since the card appears once the anchor does. When the
// anchor goes again, the walkthrough is over within the next 10.05 seconds.
test("a walkthrough waits for anchors that come late, and gives up unseen on those that never do", async () => {
  const { rerender } = render(<Page />, { wrapper });
  act(() => void startWalkthrough(security));
  await pass(2000);
  expect(card()).toBeNull();
  rerender(
    <Page>
      <p data-walkthrough={security.anchors.action} />
    </Page>,
  );
  await pass(50);
  expect(card("Turn it on or off")).not.toBeNull();

  rerender(<Page />);
  await pass(50);
  await pass(10_000);
  expect(getActiveWalkthroughId()).toBeNull();
  expect(isWalkthroughSeen(security.id)).toBe(false);
});

// User 8 overtakes the pending load of user 7, so `fill` finds that its load is no longer the
// latest and drops the ids. The change of user also removes the mark set by hand, but not the
// language.
test("one user's marks never count for the next, even when their answer comes late", async () => {
  const late = lateAnswer();
  http.get.mockReturnValueOnce(late.promise);
  const { rerender } = render(<Page user="7" />, { wrapper });
  localStorage.setItem(`__walkthrough_seen__:${security.id}`, "1");
  localStorage.setItem("language", "de");

  rerender(<Page user="8">{trigger}</Page>);
  late.resolve(seen(home.id));
  await pass(250);
  expect(card()).not.toBeNull();
  expect(Object.keys(localStorage)).toEqual(["language"]);

  // Signing out makes the identity empty: nothing is fetched, which keeps the count at two, and
  // ending the tour posts nothing.
  rerender(<Page user={null}>{trigger}</Page>);
  press("End the tour");
  expect(http.post).not.toHaveBeenCalled();
  expect(http.get).toHaveBeenCalledTimes(2);
});

// The two flags tell whether the card closes at once, and whether the walkthrough counts as seen 5
// seconds later.
test.each([
  ["typing", () => fireEvent.input(screen.getByRole("searchbox"), { target: { value: "H" } }), true, true],
  ["a press", () => press("Filter"), true, true],
  ["a press that leads to another page", () => press("Create event"), true, false],
  ["Tab", () => fireEvent.keyDown(screen.getByRole("searchbox"), { key: "Tab" }), false, false],
])("%s outside the card", async (_, work, isOver, isOverForGood) => {
  // The address changes 2 seconds after the press, well within the 5 seconds before the mark is
  // checked.
  const go = () => setTimeout(() => history.pushState(null, "", "/event/101"), 2000);
  render(
    <Page>
      {trigger}
      <input type="search" />
      <button type="button">Filter</button>
      <button type="button" onClick={go}>
        Create event
      </button>
    </Page>,
    { wrapper },
  );
  await pass(250);
  work();
  expect(card() === null).toBe(isOver);
  await pass(5000);
  expect(isWalkthroughSeen(home.id)).toBe(isOverForGood);
});

test("a tour gives way to a field that its card would cover, and comes when it is asked for", async () => {
  render(
    <Page>
      {trigger}
      <input />
      <WalkthroughReplayButton config={home} />
    </Page>,
    { wrapper },
  );
  // The card stands where everything else does.
  vi.spyOn(HTMLElement.prototype, "offsetHeight", "get").mockReturnValue(800);
  await pass(250);
  // A tour that started by itself steps aside unmarked, so it stays due; one asked for by button
  // shows despite the overlap.
  expect([card(), isWalkthroughSeen(home.id)]).toEqual([null, false]);
  press("Take a tour");
  expect(card()).not.toBeNull();
});
