/*
 * Drives the lead scanner's page as somebody with the link would, and checks the leads in the
 * local API's world as well as the words on the screen. A lost connection is played by failing a
 * named request with status 0, and its return by an online event. Captures live in the fake
 * IndexedDB and outlast a page, so they are removed after each test. Handing the same world to a
 * second openScreen plays a later visit.
 */
import "fake-indexeddb/auto";
import { IDBFactory } from "fake-indexeddb";
import { screen, waitFor } from "@testing-library/react";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { fill, openScreen, press, type OpenScreen } from "@/test/screen";
import { links, stopLink } from "../../../local-api/portals/links.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { boothStaff, leads } from "../../../local-api/site/leads.ts";
import { captureQueueOf, leadCaptureStore } from "./lead-capture-store";

// Files of one worker share the browser's databases.
beforeAll(() => void vi.stubGlobal("indexedDB", new IDBFactory()));

// A waiting capture that stayed behind would be sent by the next test's page as soon as it opens,
// since the queue sends once on mounting.
afterEach(async () => {
  const queue = captureQueueOf("demo-lead-scanner");
  for (const { capture_uuid } of await leadCaptureStore.all(queue)) await leadCaptureStore.remove(capture_uuid);
});

const PAGE = "/desk/demo-lead-scanner";
const BELOW = "/api/links/desk/demo-lead-scanner/lead-scanner";

/** The badges of visitors with different names. */
function badges({ world }: Pick<OpenScreen, "world">) {
  // Takes the first ticket of each order only. An order without tickets would give undefined here
  // and fail on the next line.
  const tickets = salesOf(world, "108").orders.map(({ tickets: [first] }) => first!);
  // The map is keyed by name because leadOf finds leads by name. If tickets 5 and 9 had the same
  // holder's name, one entry would be left, with code 9.
  const names = new Map(tickets.map((ticket) => [`${ticket.holder.firstName} ${ticket.holder.lastName}`, ticket.id]));
  return [...names].map(([name, code]) => ({ name, code }));
}
const leadOf = ({ world }: Pick<OpenScreen, "world">, name: string) => leads(world).all((lead) => lead.name === name);

async function scan({ user }: OpenScreen, code: string) {
  const field = await screen.findByLabelText("Scan a visitor's badge");
  // The field can be disabled for a while, and typing into a disabled field enters nothing.
  await waitFor(() => expect(field.matches(":disabled")).toBe(false));
  await user.clear(field);
  await user.type(field, `${code}{Enter}`);
}
/** The connection comes back until this is so. */
const connectUntil = (isSo: () => unknown) =>
  waitFor(() => {
    // The event is sent again on every retry, because the queue ignores a call to send while an
    // earlier one is still running. A single event could fall into that gap.
    window.dispatchEvent(new Event("online"));
    isSo();
  });

test("visitors are scanned with and without a connection, and each arrives once with all that was noted", async () => {
  const page = await openScreen(PAGE, { as: "visitor" });
  const [one, two, three] = badges(page);
  await scan(page, one!.code);
  await screen.findByRole("heading", { name: one!.name });
  await press("Hot");
  await press("Save");
  await screen.findByText(`${one!.name} saved.`);
  // toMatchObject compares the length of an array too, so a second lead under the same name would
  // fail here and in the checks below.
  expect(leadOf(page, one!.name)).toMatchObject([{ rating: "Hot", contact: "allowed", staff_id: 1 }]);

  // The server hears of the second, but its answer is lost.
  page.failNext(`POST ${BELOW}/captures`, { status: 0, isCarriedOut: true });
  await scan(page, two!.code);
  await fill({ Notes: "Wants 20 kegs" });
  await press("Save");
  await screen.findByText(/^Saved on this phone/);
  await scan(page, three!.code);
  await screen.findByRole("heading", { name: `Badge ${three!.code}` });
  await page.user.click(screen.getByRole("button", { name: "Don't contact" }));
  await press("Save");
  await screen.findByText("2 leads wait on this phone");

  // The next visit sends them, and a lost answer counts nobody twice.
  const next = await openScreen(PAGE, {
    as: "visitor",
    world: page.world,
    // The second visit's first sync is carried out but its answer is lost, so the same captures go
    // out again under the same request keys. That is the case in which somebody could be counted
    // twice.
    before: ({ failNext }) => failNext(`POST ${BELOW}/sync`, { status: 0, isCarriedOut: true }),
  });
  await screen.findByText("No connection");
  await connectUntil(() => screen.getByText(three!.name));
  // The waiting note goes only once the store is empty of waiting captures, so this shows that
  // they were settled as well as sent.
  await waitFor(() => expect(screen.queryByText(/on this phone/)).toBeNull());
  expect(leadOf(next, two!.name)).toMatchObject([{ notes: "Wants 20 kegs" }]);
  expect(leadOf(next, three!.name)).toMatchObject([{ contact: "declined" }]);
});

test("what is noted while a capture is being sent follows it, and what is refused is named", async () => {
  const page = await openScreen(PAGE, { as: "visitor" });
  const [, , , one] = badges(page);
  page.failNext(`POST ${BELOW}/captures`, { status: 0 });
  await scan(page, one!.code);
  await screen.findByRole("heading", { name: `Badge ${one!.code}` });
  // The capture reaches the server while its form is still open and before a rating is chosen. The
  // rating therefore has to follow as a change of that lead.
  await connectUntil(() => expect(leadOf(page, one!.name)).toHaveLength(1));
  await screen.findByRole("heading", { name: one!.name });
  await press("Warm");
  await press("Save");
  await connectUntil(() => expect(leadOf(page, one!.name)).toMatchObject([{ rating: "Warm" }]));

  page.failNext(`POST ${BELOW}/captures`, { status: 0 });
  // No ticket has this code. The capture is kept on the phone like any other, and it is the later
  // sync that brings the refusal.
  await scan(page, "nobody's");
  await press("Save");
  await connectUntil(() => screen.getByText("No visitor of this event has this code. Scan the badge again."));
  await press("Dismiss badge nobody's");
  await waitFor(() => expect(screen.queryByText(/not recorded/)).toBeNull());
});

test("a lead that changes nothing sends nothing, and what is noted without a connection is sent later", async () => {
  const page = await openScreen(PAGE, { as: "visitor" });
  await press(/^Petra Novak/);
  await press("Save");
  // Saving the form untouched must not even make a request.
  expect(page.sent("lead-scanner/leads")).toHaveLength(0);
  await press(/^Petra Novak/);
  await fill({ Notes: "" });
  page.failNext("lead-scanner/leads", { status: 0 });
  await press("Save");
  // The next visitor doesn't wait: what was noted does.
  await screen.findByText(/^Saved on this phone/);
  await press(/^Petra Novak.*Not sent/);
  await press("Hot");
  await press("Save");
  // The emptied notes have to arrive as null, not be left out. The store drops empty details, and
  // the queue fills in null for a detail that was there before and now differs. The rating, noted
  // in a second step, joins the same waiting change.
  await connectUntil(() => expect(leadOf(page, "Petra Novak")).toMatchObject([{ notes: null, rating: "Hot" }]));
  await waitFor(() => expect(screen.queryByText(/on this phone/)).toBeNull());
});

test("whoever goes on with a note after a reload keeps what a visitor has said of contact since", async () => {
  const page = await openScreen(PAGE, { as: "visitor" });
  await press(/^Petra Novak/);
  await fill({ Notes: "Wants 30 kegs" });
  // The unfinished note is copied out of sessionStorage and put back before the second page opens,
  // which plays a reload of the same tab.
  const stored = Object.entries({ ...sessionStorage });
  const [lead] = leadOf(page, "Petra Novak");
  // The lead changes behind the first page's back. If the save sent every field instead of the
  // changed note alone, it would overwrite this contact and rating with the older ones.
  leads(page.world).change(lead!.id, { contact: "declined", rating: "Cold" });
  const before = () => stored.forEach(([key, value]) => sessionStorage.setItem(key, value));
  await openScreen(PAGE, { as: "visitor", world: page.world, before });
  await press(/^Petra Novak/);
  await screen.findByDisplayValue("Wants 30 kegs");
  await press("Save");
  await screen.findByText("Petra Novak saved.");
  expect(leadOf(page, "Petra Novak")).toMatchObject([{ notes: "Wants 30 kegs", contact: "declined", rating: "Cold" }]);
});

test("a scanner that is stopped says so, and names the leads that it couldn't send", async () => {
  const page = await openScreen(PAGE, { as: "visitor" });
  const [, , , , one] = badges(page);
  page.failNext(`POST ${BELOW}/captures`, { status: 0 });
  await scan(page, one!.code);
  await fill({ Notes: "Call her on Monday" });
  await press("Save");
  // The link is stopped only after the capture is kept, so it is the next attempt to send that
  // finds out.
  stopLink(page.world, links(page.world).find("desk/demo-lead-scanner")!);
  await connectUntil(() => screen.getByText("This link was stopped"));
  // The selector accepts the note only inside a list item, so the same words in a notes field
  // wouldn't do.
  await screen.findByText("Call her on Monday", { selector: "li *" });
  await press(`Dismiss badge ${one!.code}`);

  // Now the link itself is open again but the member of staff behind it is gone, which has its own
  // message.
  boothStaff(page.world).remove("1");
  links(page.world).find("desk/demo-lead-scanner")!.stoppedAt = null;
  await openScreen(PAGE, { as: "visitor", world: page.world });
  await screen.findByText("This scanner link was stopped. Ask the exhibitor for a new one.");
});

test("a scan that the phone can't keep is refused, not lost", async () => {
  const page = await openScreen(PAGE, { as: "visitor" });
  const { put } = leadCaptureStore;
  // The hook looks up put on the shared store object at each call, so replacing the method here
  // reaches it. The failed request below matters too: it is what makes the page try to keep the
  // scan.
  leadCaptureStore.put = () => Promise.reject(new DOMException("Full", "QuotaExceededError"));
  page.failNext(`POST ${BELOW}/captures`, { status: 0 });
  await scan(page, badges(page)[5]!.code);
  await screen.findByText(/^This phone can't save anything/);
  leadCaptureStore.put = put;
});

test("a browser that stores nothing scans while it has a connection", async () => {
  const { all } = leadCaptureStore;
  // This has to be in place before the page opens, because the queue is read right away. The queue
  // treats the rejection as nothing waiting, and scanning goes on over the connection.
  leadCaptureStore.all = () => Promise.reject(new DOMException("Blocked", "SecurityError"));
  const page = await openScreen(PAGE, { as: "visitor" });
  const visitor = badges(page)[6]!;
  await scan(page, visitor.code);
  await screen.findByRole("heading", { name: visitor.name });
  // Put back before afterEach runs, which reads the queue through this same method.
  leadCaptureStore.all = all;
});
