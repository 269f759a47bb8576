/*
 * Tests the approver's link against the local API, from deciding and declining to lost answers,
 * failed reads and stopped links. Three tests drive the screen as a visitor, and the one on a
 * departed approver calls the API through a client. Failures are queued with `failNext` before the
 * step that has to meet them.
 */
import { act, screen, waitFor, within } from "@testing-library/react";
import { expect, onTestFinished, test, vi } from "vitest";
import { refresh } from "@/kernel/cache/refresh";
import { fill, findDialog, openScreen, press } from "@/test/screen";
import { lastMessageTo } from "../../../local-api/outside/messages.ts";
import { links, stopLink } from "../../../local-api/portals/links.ts";
import { ownTeamOf } from "../../../local-api/teams.ts";
import { signIn } from "../../../local-api/test-client.ts";
import { approvals } from "../../../local-api/workspace/approvals.ts";

/**
 * Cards are found by their accessible name, which is the name of the request's subject.
 */
const cardOf = (name: string) => screen.findByRole("article", { name });

test.each([false, true])(
  "an approver decides by link, and a lost answer doesn't decide twice (writes are answered empty: %s)",
  async (answersWritesEmpty) => {
    const { world, failNext } = await openScreen("/approver/demo", { as: "visitor", answersWritesEmpty });
    const ada = await cardOf("Ada Kowalczyk");
    expect(ada.textContent).toContain("Needed soon");
    expect(ada.textContent).toContain("Press office, step 1 of 2 · Asked 5 hours ago");
    // The card names a step only if there is more than one.
    expect((await cardOf("Mei Tanaka")).textContent).not.toContain("step");

    // The decision is carried out, but its answer is lost, so the screen can't tell whether it was
    // saved.
    failNext("/decision", { status: 0, isCarriedOut: true });
    // Only timeouts are faked, and they still advance with real time, so the awaited steps go on
    // while the eight seconds below can be skipped.
    vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"], shouldAdvanceTime: true });
    // Registered at once, so that real timers return even if an assertion fails.
    onTestFinished(() => void vi.useRealTimers());
    await press("Approve", ada);
    const doubt = await screen.findByText(/may have been saved/);
    // The warning has to outlast this wait: it may go only once the decision is certain.
    await act(() => vi.advanceTimersByTimeAsync(8000));
    expect(doubt.isConnected).toBe(true);
    await press("Approve", ada);
    await within(ada).findByText("You approved this");
    expect(doubt.isConnected).toBe(false);
    // The single entry in `decisions` shows that the second press wasn't counted again; a second
    // entry would fail the match.
    expect(approvals(world).find("1")).toMatchObject({
      status: "pending",
      step: 2,
      decisions: [{ by: { name: "Nora Vance" } }],
    });

    await press("Decline", await cardOf("Mei Tanaka"));
    // Confirmed without a reason, which must leave the request pending.
    await press("Decline", await findDialog());
    expect(approvals(world).find("3")?.status).toBe("pending");
    await fill({ "Why are you declining?": "No room in the pit" }, await findDialog());
    await press("Decline", await findDialog());
    await within(await cardOf("Mei Tanaka")).findByText("You declined this");
    expect(approvals(world).find("3")).toMatchObject({
      status: "declined",
      decisions: [{ reason: "No room in the pit" }],
    });
  },
);

test("what was typed outlives a failed read, and a link that closes meanwhile says so", async () => {
  const { world, failNext } = await openScreen("/approver/demo", { as: "visitor" });
  await press("Decline", await cardOf("Mei Tanaka"));
  await fill({ "Why are you declining?": "No room" });

  failNext("GET /api/links", { times: 2 });
  act(() => void refresh({ path: "links" }));
  await screen.findByText("Your requests didn't load");
  await press("Try again");
  await waitFor(() => expect(screen.queryByText("Your requests didn't load")).toBeNull());
  // The error came and went while the dialog kept its text.
  expect(screen.getByLabelText<HTMLTextAreaElement>(/Why are you/).value).toBe("No room");

  // Stopped in the local API only, so the screen has to learn of it from the answer to the next
  // press.
  stopLink(world, links(world).find("approver/demo")!);
  await press("Decline", await findDialog());
  await screen.findByRole("heading", { name: "This link was stopped" });
});

test("whoever has left the event's team is asked nothing more, and their link lets nobody in", async () => {
  const client = signIn();
  const { world } = client;
  // The approver leaves before the pass is requested; in the other order a message could already
  // have gone out.
  await client.delete(`permissions/${ownTeamOf(world, "event", "101").find(({ userId }) => userId === "901")!.id}`);
  await client.post("event/101/passes", { person_name: "Zed New", group_id: 1 });
  expect(lastMessageTo(world, "nora@pressoffice.example")).toBeUndefined();
  const { requests } = (await client.get("links/approver/demo")).data;
  // Decided requests may stay in the list, but none may wait.
  expect(requests.filter(({ decision }: { decision: string | null }) => !decision)).toEqual([]);
  // A decision posted without the page has to be refused as well.
  expect((await client.post("links/approver/demo/approvals/1/decision", { decision: "approve" })).status).toBe(409);
});

test("a word for a stopped link that isn't an approver's is a failure, with a retry", async () => {
  await openScreen("/approver/demo", {
    as: "visitor",
    // Queued before the screen opens, because the first read is the one that has to fail.
    before: ({ failNext }) => failNext("GET /api/links", { status: 410, code: "link_stopped" }),
  });
  await press("Try again");
  expect(await cardOf("Mei Tanaka")).toBeTruthy();
});
