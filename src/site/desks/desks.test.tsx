/*
 * Drives the desks' screens as a user would, against a local API, and then checks what that API
 * recorded. openScreen returns a `world`; handing it to the next openScreen lets another visitor
 * meet what the first one changed. Passes are typed into the gate's field or shown to a fake
 * camera. The movements kept in the world are the proof of who was let in, refused or let through
 * with a reason.
 */
import { screen, waitFor, within } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, onTestFinished, test, vi } from "vitest";
import { queryClient } from "@/kernel/cache/query-client";
import { choose, fill, findDialog, openScreen, press } from "@/test/screen";
import { DAY } from "../../../local-api/clock.ts";
import { zones } from "../../../local-api/people/passes.ts";
import { endAfterEvent, links } from "../../../local-api/portals/links.ts";
import { isGood } from "../../../local-api/sales/figures.ts";
import { salesOf } from "../../../local-api/sales/ledger.ts";
import { USERS } from "../../../local-api/seed.ts";
import { gateMovements } from "../../../local-api/site/gate-movements.ts";
import { signIn } from "../../../local-api/test-client.ts";

/**
 * vi.mock is lifted above the imports, so what its factory uses has to be hoisted too. Until a
 * scanner is made, seeing a code does nothing.
 */
const camera = vi.hoisted(() => ({ see: (_code: string) => {} }));
// Replaces the scanner by one without video: its constructor ties camera.see to the component's
// callback, so a test decides which code is seen and when.
vi.mock("qr-scanner", () => ({
  default: class {
    static createQrEngine = () => Promise.resolve({});
    constructor(_: unknown, onCode: (found: { data: string }) => void) {
      camera.see = (data) => onCode({ data });
    }
    start() {}
    /**
     * From here on a code shown to the camera goes nowhere, as with one that was switched off.
     */
    destroy() {
      camera.see = () => {};
    }
  },
}));

/**
 * Makes the browser look as if it had a camera. The property is configurable so that it can be
 * deleted when the test ends, which keeps the camera from later tests.
 */
function haveCamera() {
  Object.defineProperty(navigator, "mediaDevices", { value: {}, configurable: true });
  onTestFinished(() => void Reflect.deleteProperty(navigator, "mediaDevices"));
  vi.stubGlobal("Worker", class {});
}

const DESKS = "/event/101/management/desks";

/**
 * Types like a handheld scanner: the code, then Enter, with no delay between keys. The pattern
 * fits the field of whichever gate is open, and waits for it to appear.
 */
const scan = async (code: string) =>
  userEvent.type(await screen.findByLabelText(/scan a pass$/), `${code}{Enter}`, { delay: null });

test("a gate is shared by a link whose address shows once, and which says so at the scan after it was stopped", async () => {
  const { world } = await openScreen(`${DESKS}?new=staff_gate`);
  const form = await findDialog();
  await fill({ "Who uses it, or where?": "Loading bay" }, form);
  await choose("Which gate?", "Backstage", form);
  await press("Make the link", form);
  const made = await screen.findByRole("dialog", { name: "Link for Loading bay" });
  // Read while the dialog is open, because the address is expected to be gone from the page once
  // it closes.
  const link = (await within(made).findByRole("link", { name: "Open" })).getAttribute("href")!;
  await press("Done", made);
  await screen.findByText("Loading bay");
  expect(screen.queryByText(link)).toBeNull();

  // A visitor opens the link in the same world, so it has to work without the account that made
  // it.
  await openScreen(new URL(link).pathname, { as: "visitor", world });
  await scan("PASS-101-32");
  await screen.findByText("This link cannot go past a refusal. Ask a supervisor.");
  await scan("PASS-101-1");
  await screen.findByText("Go in");
  // Both scans count, the refused pass 32 and the admitted pass 1, and both carry the link's name.
  await waitFor(() => expect(gateMovements(world).all(({ by }) => by === "Loading bay")).toHaveLength(2));

  await openScreen(DESKS, { world });
  await press(/More actions.*Loading bay/);
  (await screen.findByRole("menuitem", { name: "Stop this link" })).click();
  await press("Stop this link", await findDialog());
  await waitFor(() => expect(within(screen.getByRole("table")).getByText("Stopped")).toBeTruthy());
  await openScreen(new URL(link).pathname, { as: "visitor", world });
  await screen.findByText("This link was stopped");
});

test("a desk for guests ends on the event's last night, so that nobody takes it for the next evening's", async () => {
  const { world } = await openScreen(`${DESKS}?new=hand_out`);
  const form = await findDialog();
  await choose("Which desk?", "Registration desk", form);
  await fill({ "Who uses it, or where?": "School door" }, form);
  await press("Make the link", form);
  await screen.findByRole("dialog", { name: "Link for School door" });
  const [link] = links(world).all(({ person }) => person === "School door");
  // The expected end is worked out from the event in the world, so the test doesn't depend on a
  // fixed date.
  expect(link?.endsAt).toEqual(endAfterEvent(world, "101", 6 / 24));
});

test("an answer that doesn't say whether a person may pass lets nobody through", async () => {
  const { answerWith } = await openScreen(`${DESKS}?view=gate`);
  await choose("Which gate is this?", "Backstage");
  // This answer has a refusal and a name but no result. The gate has to report a failure and hold
  // back the name, which could be taken for a yes.
  answerWith(/gate\/scans/, {
    data: { refusals: ["zone_not_allowed"], scan: { direction: "in", person_name: "Ada" } },
  });
  await scan("PASS-101-31");
  await screen.findByText("That scan didn't work");
  expect(screen.queryByText("Ada")).toBeNull();
});

test("the gate refuses a pass for another zone, lets it through with a reason, and the person's movements tell so", async () => {
  const { world, user } = await openScreen(`${DESKS}?view=gate`);
  await choose("Which gate is this?", "Backstage");
  await scan("PASS-101-32");
  await screen.findByText("Their pass is not for this zone");
  await press("Let through anyway");
  const dialog = await findDialog();
  await fill({ "Why are you letting them through?": "Carries the ice" }, dialog);
  await press("Let through anyway", dialog);
  await screen.findByText("Let through");
  // One movement of pass 32 was there before this test; the refusal and the override are added to
  // it, not written over it.
  expect(
    gateMovements(world)
      .all(({ passId }) => passId === "32")
      .map(({ result }) => result),
  ).toEqual(["allowed", "refused", "overridden"]);

  await user.click(screen.getByRole("tab", { name: "On site now" }));
  // Ada has left without a scan since.
  const yesterday = new Date(+world.now() - DAY).toISOString();
  // Moves all of Ada's scans back by a day, so her row must show a date while Ben's, scanned just
  // now, shows only the clock.
  for (const { id } of gateMovements(world).all(({ passId }) => passId === "31"))
    gateMovements(world).change(id, { at: yesterday });
  // This is the label OnSiteView gives a count: the group, the zone and the number inside.
  await press("Quayside Security, The whole site: 5 inside");
  const ada = await screen.findByRole("row", { name: /Ada Birch/ });
  within(ada).getByText(/in since \w{3} \d+ \w{3}, \d\d:\d\d$/);
  expect(within(ada).getByRole("link").getAttribute("href")).toContain("accreditation?pass=31");
  within(await screen.findByRole("row", { name: /Ben Carver/ })).getByText(/in since \d\d:\d\d$/);
  await press("Ben Carver's movements", await findDialog());
  await screen.findByText("Let in to Backstage anyway: Their pass is not for this zone");
  await screen.findByText(/Reason: Carries the ice/);
});

test("a device stays the gate that was chosen and keeps its way, and lets nobody in once that zone is gone", async () => {
  const { world, user, failNext } = await openScreen(`${DESKS}?view=gate`);
  // Leaves the gate for another tab and returns, waiting for the table in between so that the
  // switch has really happened.
  const comeBack = async () => {
    await user.click(screen.getByRole("tab", { name: "On site now" }));
    await screen.findByRole("table", { name: "On site now" });
    await user.click(screen.getByRole("tab", { name: "Gate" }));
  };
  await screen.findByLabelText("Site entrance: scan a pass");
  await choose("Which gate is this?", "Backstage");
  const warning = "This gate is checking people out";
  expect(screen.queryByText(warning)).toBeNull();
  await press("Going out");
  await comeBack();
  await screen.findByLabelText("Backstage: scan a pass");
  screen.getByText(warning);

  const [backstage] = zones(world).all(({ eventId, name }) => eventId === "101" && name === "Backstage");
  // The zone is deleted through the API and not on the screen, so the open gate has to lose its
  // scan field without being touched.
  await signIn(undefined, world).delete(`event/101/zones/${backstage!.id}`);
  await waitFor(() => expect(screen.queryByLabelText(/scan a pass$/)).toBeNull());
  // The stored zone now matches none, so a new one has to be chosen. Catering must start without
  // the warning: the way out belonged to Backstage.
  await comeBack();
  await choose("Which gate is this?", "Catering");
  await screen.findByLabelText("Catering: scan a pass");
  expect(screen.queryByText(warning)).toBeNull();

  await user.click(screen.getByRole("tab", { name: "On site now" }));
  await screen.findByRole("table", { name: "On site now" });
  // Status 0 plays a server that can't be reached, and five failures leave room for retries.
  failNext("GET /api/event/101/on-site", { status: 0, times: 5 });
  // The counts are already on the screen when this refetch fails, so the note about outdated data
  // is expected above them. The promise is not awaited; the note is.
  void queryClient.invalidateQueries();
  await screen.findByText("We can't reach the server, so this may be out of date.");
});

test("on a slow line each pass is checked, and nobody goes in on the answer to whoever came before them", async () => {
  const { world, hold, failNext } = await openScreen(`${DESKS}?view=gate`);
  // Cuts each entry up to its first " · ", so "x · Ada Birch · Go in" becomes "Ada Birch · Go in".
  // The match is lazy, or it would swallow the name as well.
  const earlier = async () =>
    within(await screen.findByRole("list", { name: "Scanned before" }))
      .getAllByRole("listitem")
      .map(({ textContent }) => textContent!.replace(/^.*? · /, ""));
  await scan("PASS-101-31");
  await screen.findByText("Go in");
  // Keeps the answer to pass 32 waiting until answer() is called, so that the next passes arrive
  // while it is still open.
  const answer = hold("gate/scans");
  // Some scanners end with two Enters.
  await userEvent.keyboard("PASS-101-32{Enter}{Enter}");
  // Ada's "Go in" has to vanish as soon as the next pass is scanned, or pass 32 could walk in on
  // it.
  expect(screen.queryByText("Go in")).toBeNull();
  screen.getByText(/^Loading/);
  failNext("gate/scans", { status: 0 });
  await userEvent.click(screen.getByLabelText(/scan a pass$/));
  // Two more passes come in before the first is answered. Neither may be dropped: Cleo Dunn ends
  // up in the list and Dev Ellery on the screen.
  await userEvent.keyboard("PASS-101-33{Enter}PASS-101-34{Enter}");
  answer();
  await screen.findByText("Go in");
  screen.getByText("Dev Ellery");
  await waitFor(async () =>
    expect(await earlier()).toEqual([
      "Cleo Dunn · Go in",
      expect.stringMatching(/^PASS-101-32 · ./),
      "Ada Birch · Go in",
    ]),
  );
  // Pass 32 failed, so it is listed by its code alone and leaves no movement between 31 and 33.
  expect(gateMovements(world).all().slice(-3)).toMatchObject([{ passId: "31" }, { passId: "33" }, { passId: "34" }]);
});

test("whoever comes in by a zone's own door is on the site as well, until they leave the zone", async () => {
  const { post, get } = signIn();
  // Each direction serves as its own request_key, so going in and going out are sent as two
  // separate requests.
  const scan = (direction: string) =>
    post("event/101/desk/gate/scans", { code: "PASS-101-4", zone_id: "1011", direction, request_key: direction });
  const onSite = async () =>
    (await get("event/101/on-site/people")).data.map(({ pass_id }: { pass_id: number }) => pass_id);
  // Taken first, so the test holds whoever else is on the site already.
  const before = await onSite();
  await scan("in");
  // Nobody scanned pass 4 at the site's entrance, yet it heads the site's list. The scan out of
  // the zone takes it off again.
  expect(await onSite()).toEqual([4, ...before]);
  await scan("out");
  expect(await onSite()).toEqual(before);
});

test("a reason lets through whom the question names, and not whom the camera sees meanwhile", async () => {
  haveCamera();
  const { world } = await openScreen(`${DESKS}?view=gate`);
  await choose("Which gate is this?", "Backstage");
  await press("Scan with the camera");
  // The scanner may not be there yet, and a code shown too early is lost, so each try shows it
  // again.
  await waitFor(() => {
    camera.see("PASS-101-32");
    screen.getByText("Their pass is not for this zone");
  });
  await press("Let through anyway");
  const dialog = await screen.findByRole("dialog", { name: "Let Ben Carver through anyway?" });
  // Another pass comes before the camera while the reason is being written. The override must
  // still go to pass 32, and pass 33 must leave no movement.
  camera.see("PASS-101-33");
  await fill({ "Why are you letting them through?": "Carries the ice" }, dialog);
  await press("Let through anyway", dialog);
  await screen.findByText("Let through");
  expect(gateMovements(world).all().slice(-2)).toMatchObject([
    { passId: "32", result: "refused" },
    { passId: "32", result: "overridden" },
  ]);
});

// Runs the same steps at a staffed desk and at a kiosk. `told` is what stands before the guest's
// name: "Badge for " at the desk, nothing at the kiosk.
test.each([
  ["a registration desk", `${DESKS}?view=registration`, USERS.owner, "Badge for "],
  ["a kiosk", "/desk/demo-kiosk", "visitor" as const, ""],
])("the camera of %s takes one guest after the other, and none of them twice", async (_, path, as, told) => {
  haveCamera();
  const print = vi.fn();
  // Gives every iframe a window whose print only counts its calls.
  vi.spyOn(HTMLIFrameElement.prototype, "contentWindow", "get").mockReturnValue({ print } as unknown as Window);
  const { world, sent } = await openScreen(path, { as });
  const tickets = salesOf(world, "101")
    .orders.flatMap((order) => order.tickets.filter(isGood))
    .slice(0, 3);
  await press("Scan with the camera");
  let held = "";
  // Shows the held code every 20 ms, as a camera does while a ticket stays in front of it.
  // Changing `held` is how the next guest steps up.
  const frames = setInterval(() => camera.see(held), 20);
  onTestFinished(() => clearInterval(frames));
  for (const { id, holder } of tickets) {
    held = id;
    await screen.findByText(`${told}${holder.firstName} ${holder.lastName}`);
    // The first ticket has index 0 and expects 1 print, the third expects 3. Waiting here also
    // finishes one guest before the next is shown.
    await waitFor(() => expect(print).toHaveBeenCalledTimes(tickets.findIndex((each) => each.id === id) + 1));
  }
  // Each ticket was on camera for many frames, but three guests may cause only three requests.
  expect(sent(/GET .*registration\?|kiosk\/scan/)).toHaveLength(3);
});

test("who doesn't run the event reads why the desks are closed to them", async () => {
  // Crew can sign in and open the page, but get the explanation and no tabs at all.
  await openScreen(DESKS, { as: USERS.crew });
  await screen.findByText("Desks are for the event's owners, admins and producers");
  expect(screen.queryByRole("tab")).toBeNull();
});
