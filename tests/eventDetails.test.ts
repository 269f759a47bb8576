/*
 * Drives the details form of single events in a browser and checks what reaches the local server.
 * A test signs in on an event's page, fills the form through the shared field helpers, saves, and
 * compares the row behind `stored` with what was typed. Server state is also changed directly, or
 * requests are intercepted, to bring about a lost session, a failed upload or a save by somebody
 * else. All the tests share one `dashboard`, and event 101 serves three of them, so a change to
 * that event can touch more than one test.
 */
import type { Route } from "playwright-core";
import { expect, test, vi } from "vitest";
import { signInThroughForm, useDashboard } from "./dashboard.ts";
import { button, field, fieldFrame, saveDetails, typeDate, untilSaved } from "./event-form.ts";
import { goTo } from "./getting-about.ts";

const dashboard = useDashboard();
/**
 * Looks the row up anew on every call, so call it after the save has ended. The `!` only satisfies
 * the type checker: an unknown id fails at the first property that is read.
 */
const stored = (id: string) => dashboard.server.world.events.find(id)!;

test("an event is edited and saved, with its errors and the server's beside their fields", async () => {
  // The viewer's clock is in Los Angeles, yet the stored start must read 19:00 exactly as typed. A
  // conversion through the browser's zone would break the last check.
  const context = await dashboard.browser.newContext({ timezoneId: "America/Los_Angeles" });
  const page = await dashboard.openSignedIn("/event/103/details", { context });
  await field(page, "Event Name").fill("Comedy <Cellar>");
  await typeDate(field(page, "Start Date"), "2090-03-05 19:00");
  // Half an hour before the 19:00 start, which gives the end date its error; 22:30 mends it
  // further down.
  await typeDate(field(page, "End Date"), "2090-03-05 18:30");
  // This click opens the card and the same click below folds it again, so the bad address is out
  // of sight when the form is saved.
  await button(page, "Additional Information").click();
  await field(page, "Address of the ticketing page").fill("not an address");
  await button(page, "Additional Information").click();
  await button(page, "Save Event").click();
  await fieldFrame(page, "displayName").getByText("Event names can't use the symbols").waitFor();
  await fieldFrame(page, "endDate").getByText("End date must be after start date").waitFor();
  // The folded card opens to show its error.
  await fieldFrame(page, "externalUrl").getByText("Please enter a valid URL").waitFor();

  await field(page, "Event Name").fill("Comedy Cellar Late Show");
  await typeDate(field(page, "End Date"), "2090-03-05 22:30");
  await field(page, "Address of the ticketing page").fill("https://cellar.example");
  // With the form's own errors mended, the save gets as far as the server, which refuses this link
  // because another event has it.
  await field(page, "Link URL").fill("the-velvet-foxes");
  await button(page, "Save Event").click();
  await fieldFrame(page, "slug").getByText("already used by another event").waitFor();

  await field(page, "Link URL").fill("late-show");
  await field(page, "Find a venue").fill("Kesselhalle");
  await page.getByRole("option", { name: /Kesselhalle/ }).waitFor();
  // By keyboard, as the page may still be on its way to the error.
  await field(page, "Find a venue").press("ArrowDown");
  // Enter takes the option that ArrowDown has highlighted, which is why the option has to be on
  // screen before either key is pressed.
  await field(page, "Find a venue").press("Enter");
  // The save waits for the position, as the stored venue is expected to have a latitude.
  await page.getByText("Found on the map").waitFor();
  await button(page, "Save Event").click();
  // A venue in Germany makes the form ask about the currency. This button answers and lets the
  // save go on, so `untilSaved` can only follow it.
  await button(page, "Save in EUR").click();
  await untilSaved(page);
  await page.getByRole("banner").getByText("Comedy Cellar Late Show").waitFor();
  // No step typed a short name, so the old one has to outlast the renaming. Had it been cut from
  // the new name to 17 characters, it would read "Comedy Cellar Lat".
  expect(stored("103")).toMatchObject({
    shortName: "Sunday Comedy",
    slug: "late-show",
    startDate: "2090-03-05 19:00:00",
    currency: { currency: "EUR" },
    venue: { displayName: "Kesselhalle", country: "Germany", latitude: 52.5091 },
  });
  expect(dashboard.problems).toEqual([]);
});

test("a typed address finds its position; a move with sales is asked about, and edits are not left silently", async () => {
  const page = await dashboard.openSignedIn("/event/101/details");
  await field(page, "Street").fill("Gas Ferry Road");
  await field(page, "Postal Code").fill("BS1 6UN");
  await page.getByText("Found on the map").waitFor();
  await page.getByRole("banner").getByRole("link", { name: "Events" }).click();
  // Staying must keep the typed address, because the save below sends it without filling anything
  // in again.
  await button(page.getByRole("dialog"), "Stay").click();

  await button(page, "Save Event").click();
  // Listening starts before the click that sends the request, and the promise is awaited only
  // afterwards. Awaiting it here would block the test before the click.
  const request = page.waitForRequest((each) => each.method() === "PATCH");
  await button(page, "Save and email them").click();
  expect((await request).postDataJSON().data.attributes.venue).toMatchObject({ notifyTicketHolders: true });
  await untilSaved(page);
  // The same link that opened a dialog above must now leave at once, since nothing is unsaved; a
  // dialog would keep the address from changing.
  await page.getByRole("banner").getByRole("link", { name: "Events" }).click();
  await page.waitForURL("**/events");
  expect(dashboard.problems).toEqual([]);
});

test("two people who edit the same event are told, and lose nothing", async () => {
  const first = await dashboard.openSignedIn("/event/102/details");
  // Both pages are open before either saves, so the second still holds the event as it was before
  // the first one's change.
  const second = await dashboard.openSignedIn("/event/102/details", { email: "priya@kestrune.example" });
  await field(second, "Short Event Name").fill("Foxes live");
  await field(second, "Link URL").fill("foxes");
  await field(first, "Event Name").fill("The Foxes and Guests");
  await saveDetails(first);

  await button(second, "Save Event").click();
  const notice = second.getByRole("alert").filter({ hasText: "saved this event while you were editing" });
  // The first user typed only a name, but the stored short name followed it, cut to 17 characters.
  // It now clashes with the second user's "Foxes live", so the notice offers it as a choice.
  await notice.getByText("The Foxes and Gue").waitFor();
  // The second user had not touched the name, so the new one is taken over without a question,
  // while their own short name stays until they decide.
  expect(await field(second, "Event Name").inputValue()).toBe("The Foxes and Guests");
  expect(await field(second, "Short Event Name").inputValue()).toBe("Foxes live");

  // This gives up "Foxes live" alone; the typed link "foxes" must still be in the save that
  // follows.
  await button(notice, "Use their version").click();
  await saveDetails(second);
  expect(stored("102")).toMatchObject({
    displayName: "The Foxes and Guests",
    shortName: "The Foxes and Gue",
    slug: "foxes",
  });
  expect(dashboard.problems).toEqual([]);
});

test("an expired session returns the user to the form with their input, over what was saved meanwhile", async () => {
  const page = await dashboard.openSignedIn("/event/104/details");
  await field(page, "Event Name").fill("Winter Makers");
  await page.getByRole("textbox", { name: "Event Description" }).fill("Forty stalls under one roof");
  const { sessions, events } = dashboard.server.world;
  // It ends with the save: any request after it would take the form away first.
  const saves = "**/api/events/104/";
  // Only the PATCH ends the sessions, just before it is passed on, so the server meets a save
  // without a session. Other requests to the same address go through untouched.
  await page.route(saves, (route) => {
    if (route.request().method() === "PATCH") for (const { id } of sessions.all()) sessions.remove(id);
    return route.continue();
  });
  await button(page, "Save Event").click();
  await page.waitForURL((url) => url.pathname === "/signin");
  // Left in place, the handler would end the new session too as soon as the form is saved again.
  await page.unroute(saves);
  // Written straight to the store, as a save by somebody else would leave it. The restored form is
  // then behind the row, and the 18 must survive its save.
  events.change("104", { minimumAge: 18, version: 2 });

  await signInThroughForm(page);
  await page.getByText("Forty stalls under one roof").waitFor();
  expect(await field(page, "Event Name").inputValue()).toBe("Winter Makers");
  await saveDetails(page);
  expect(stored("104")).toMatchObject({ displayName: "Winter Makers", minimumAge: 18 });
  expect(dashboard.problems).toEqual([]);
});

test("a poster's upload shows its progress, can be cancelled, and is retried after a failure", async () => {
  const page = await dashboard.openSignedIn("/event/105/details");
  const poster = { name: "poster.png", mimeType: "image/png", buffer: Buffer.from("89504e470d0a1a0a", "hex") };
  // The first answer does nothing, so the upload hangs and its progress bar stays until it is
  // cancelled. The route reads this variable at each request, so assigning a new function changes
  // the next upload without another route.
  let answer: (route: Route) => unknown = () => {};
  await page.route("**/_outside/**", (route) =>
    route.request().method() === "POST" ? answer(route) : route.continue(),
  );

  await field(page, "Add Flyer/Poster").setInputFiles(poster);
  await page.getByRole("progressbar").waitFor();
  await button(page, "Cancel").click();
  await page.getByRole("progressbar").waitFor({ state: "detached" });

  answer = (route) => route.abort();
  await field(page, "Add Flyer/Poster").setInputFiles(poster);
  await button(page, "Try again").waitFor();
  // Set before the click, or the retry would be aborted like the upload before it.
  answer = (route) => route.continue();
  await button(page, "Try again").click();
  await page.getByText("Unsaved changes", { exact: true }).waitFor();
  await saveDetails(page);
  expect(stored("105").imageURLs?.en).toMatch(/\.png$/);
  expect(dashboard.problems).toEqual([]);
});

test("after a flight, an event starts when the organiser says, and campaigns are on the viewer's new clock", async () => {
  const page = await dashboard.openSignedIn("/event/101/details");
  const devTools = await page.context().newCDPSession(page);
  // The override works on a page that is already open, whereas a context's `timezoneId` is fixed
  // when the context is made.
  const land = (timezoneId: string) => devTools.send("Emulation.setTimezoneOverride", { timezoneId });
  const openCampaigns = () => goTo(page, "Interact", "Messaging");
  const campaign = page.getByText(/^Goes out/);
  await land("Europe/London");
  await openCampaigns();
  const goesOut = await campaign.innerText();
  await land("America/New_York");
  await goTo(page, "Edit", "Details");
  await field(page, "Start Date").click();
  await field(page, "Time").click();
  await page.getByRole("option", { name: "08:15 PM" }).click();
  expect(await field(page, "Start Date").inputValue()).toMatch(/08:15 PM$/);
  await button(page, "Save Event").click();
  // 08:15 PM picked on a New York clock must be stored as 20:15:00, unshifted. The check is
  // repeated because the save ends some time after the click.
  await vi.waitFor(() => expect(stored("101").startDate).toMatch(/ 20:15:00$/));
  await openCampaigns();
  // The campaign itself has not changed, so a text equal to the London one would mean that the
  // page kept the old clock.
  expect(await campaign.innerText()).not.toBe(goesOut);
});

test("an online event has its own cards and keeps their values", async () => {
  const page = await dashboard.openSignedIn(`/event/109/details?error_message=${btoa("The stream was refused")}`);
  await page.getByText("The stream was refused").waitFor();
  // `count()` does not wait, so the message above has to be seen first; on an empty page the check
  // would pass too early.
  expect(await field(page, "Venue name").count()).toBe(0);
  await page.getByRole("switch", { name: "Allow Donations" }).check();
  await page.getByRole("switch", { name: "Fixed amounts" }).check();
  await page.getByPlaceholder("Add an amount").fill("5.50");
  await page.keyboard.press("Enter");
  await saveDetails(page);
  // The typed "5.50" is stored as the number 5.5, inside a list.
  expect(stored("109").donationDetails).toEqual({ type: "fixed", amountOptions: [5.5] });
  expect(dashboard.problems).toEqual([]);
});

test("an alternative view is created, told of a taken link, edited and deleted", async () => {
  const page = await dashboard.openSignedIn("/event/101/details");
  await button(page, "Create New Alternative View").click();
  const dialog = page.getByRole("dialog");
  await dialog.getByRole("checkbox", { name: "Override Event Name" }).check();
  await field(dialog, "Event Name").fill("Winter Lights Members");
  await dialog.getByRole("checkbox", { name: "Override event's venue details" }).check();
  await field(dialog, "Venue name").fill("The Roof Terrace");
  await button(dialog, "Create View").click();
  // The first attempt is refused over a URL that no step has typed. The dialog stays open with its
  // other values, so only the URL is filled in before the second try.
  await fieldFrame(dialog, "slug").getByText("URL already exists").waitFor();
  await field(dialog, "Alternative View URL").fill("on-the-roof");
  await button(dialog, "Create View").click();
  await page.getByText("Successfully created").waitFor();

  await button(page, "Edit: Winter Lights Members").click();
  expect(await field(dialog, "Venue name").inputValue()).toBe("The Roof Terrace");
  await dialog.getByRole("checkbox", { name: "Override Event Name" }).uncheck();
  await button(dialog, "Save").click();
  // The button was labelled with the view's name above; with that override gone, the label falls
  // back to the link.
  await button(page, "Delete: on-the-roof").click();
  await button(page, "Delete").click();
  await page.getByText("Successfully deleted").waitFor();
  expect(await page.getByText("on-the-roof").filter({ hasText: "/event/" }).count()).toBe(0);
  expect(dashboard.problems).toEqual([]);
});
