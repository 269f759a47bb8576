// A festival on its way to its first day. Its producer gets about by clicking, and everybody reads the same times and
// sums: the act's agent behind their links, and whoever looks at the line-up.
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { useDashboard } from "./dashboard.ts";
import { button, field, typeDate } from "./event-form.ts";
import {
  dialogOf,
  findWarehouse,
  finish,
  follow,
  goTo,
  letterTo,
  openSection,
  openTab,
  PATIENCE,
  pick,
  rowOf,
  shows,
  type,
  visit,
} from "./getting-about.ts";
import { answer, press } from "./ticketsPage.ts";

const dashboard = useDashboard();

/**
 * The act and the stage are typed in once and found by name in every later step.
 */
const [FESTIVAL, ACT, STAGE] = ["Meadow Weekend", "Paper Comets", "Meadow Stage"];
/**
 * Next year keeps the festival ahead of today whenever the test runs.
 */
const YEAR = new Date().getFullYear() + 1;
const AGENT = { name: "Tom Reyes", email: "tom@agents.example" };

test(
  "a festival is created, an act booked and advanced, and its set reads the same everywhere",
  { timeout: 400_000 },
  async () => {
    const context = await dashboard.browser.newContext({
      viewport: { width: 1440, height: 900 },
      locale: "en-GB",
      reducedMotion: "reduce",
    });
    const producer = await dashboard.openSignedIn("/", { context });
    // Shares the producer's context, and so its cookies and size, but gets about only through
    // letters and their links.
    const agent = await context.newPage();
    // The agent waits at the mailbox from the start, because signContract looks for a letter there
    // without going to the page first.
    await agent.goto(`${dashboard.server.url}/_outside`);
    for (const page of [producer, agent]) page.setDefaultTimeout(PATIENCE);

    // Each step builds on the one before: the stage is needed for the set, the accepted offer for
    // the contract, and the set for the line-up.
    await createFestival(producer);
    await setUpWorkspace(producer);
    await bookAct(producer);
    await signContract(producer, agent);
    await fillAdvance(producer, agent);
    await scheduleSet(producer);
    await publishLineup(producer, agent);
    expect(dashboard.problems).toEqual([]);
  },
);

/**
 * Three days from 11 June put the show date, 12 June, on the second day.
 */
async function createFestival(page: Page) {
  await follow(page, "New Event");
  await press(page, "Use the template Festival");
  await press(page, "Three days");
  await press(page, "Use this template");
  await field(page, "Event Name").fill(FESTIVAL);
  await pick(page, page, "Brand", /Lantern Hall/);
  await typeDate(page.getByLabel("Start Date"), `11 June ${YEAR} 12:00`);
  await findWarehouse(page, "Find a venue");
  await press(page, "Next step");
  // Waits for the next step to be drawn. Both steps have a button of the same name, and a quick
  // second press could hit the first one again.
  await page.getByText("Reward sharing").waitFor();
  await press(page, "Next step");
  await press(page, "Create Event");
  await page.getByRole("heading", { name: "Details", exact: true }).waitFor();
  await press(page, "Publish");
  await finish(page, "Publish");
}

async function setUpWorkspace(page: Page) {
  await goTo(page, "Event Operations");
  await page.getByRole("radio", { name: "Organiser or producer" }).click();
  // The choice must have been taken before Finish is pressed.
  await page.getByRole("radio", { name: "Organiser or producer", checked: true }).waitFor();
  await press(page, "Finish");
  await shows(page.getByRole("main"), "Harbourside Warehouse", "Nothing needs your decision");
  await openSection(page, "Programme", "Stages");
  await press(page, "Add stage");
  await type(dialogOf(page), { Name: STAGE, Capacity: "2000" });
  await finish(page, "Save");
}

/**
 * Books the act for £2,500 and leaves the producer in the festival's workspace, where signContract
 * starts.
 */
async function bookAct(page: Page) {
  await openSection(page, "Programme", "Contracts");
  await press(page, "Make an offer");
  const offer = page.getByRole("dialog", { name: "Make an offer" });
  await shows(offer, FESTIVAL);
  await type(offer, { Performer: ACT, Guarantee: "2500", Agent: AGENT.name, "Agent's email": AGENT.email });
  await typeDate(offer.getByLabel("Show date", { exact: true }), `12 June ${YEAR}`);
  await press(offer, "Save draft");
  // Once the draft is saved, the dialog goes by the act's name instead of "Make an offer".
  const made = page.getByRole("dialog", { name: ACT, exact: true });
  await press(made, "Send");
  await answer(page, "Send");
  // The producer records the acceptance; the agent has done nothing so far.
  await press(made, "Mark as accepted");
  await made.getByText("Accepted").first().waitFor();
  await follow(made, FESTIVAL);
}

/**
 * Date and fee are not typed again: the contract has to take both from the accepted offer, and
 * show the same to the agent.
 */
async function signContract(page: Page, agent: Page) {
  await press(page, "New contract");
  await pick(page, dialogOf(page), "Who it's with", ACT);
  await answer(page, "Make the contract");
  const contract = page.getByRole("dialog", { name: ACT, exact: true });
  await shows(contract, `performs at Meadow Weekend on 12 June ${YEAR}`, "£2,500.00");
  await press(contract, "Send contract");
  await answer(page, "Send contract");

  await (await letterTo(agent, AGENT.email)).getByRole("link").click();
  await shows(agent.getByRole("main"), `on 12 June ${YEAR}`, "£2,500.00");
  await agent.getByRole("checkbox").check();
  await type(agent, { "Your full name": AGENT.name });
  await press(agent, "Sign contract");
  // The agent's signature must be in before the producer signs, or "Signed by both" could not
  // follow.
  await agent.getByText("You signed", { exact: true }).waitFor();

  await press(contract, "Sign contract");
  await dialogOf(page).getByRole("checkbox").check();
  await type(dialogOf(page), { "Your full name": "Mara Lindqvist" });
  await answer(page, "Sign contract");
  await contract.getByText("Signed by both").waitFor();
  await finish(page, "Close");
  await openTab(page, "Payments due");
  // Half of £2,500.00 is £1,250.00, and 13 May is thirty days before 12 June.
  await shows(page.getByRole("main"), `Deposit · Due 13 May ${YEAR}`, "£1,250.00");
}

/**
 * The agent's page still shows the contract when this begins, and is left on the advance, which
 * publishLineup reads again.
 */
async function fillAdvance(page: Page, agent: Page) {
  await openSection(page, "Programme", "Advancing");
  await rowOf(page, ACT).getByText(ACT).click();
  const advance = page.getByRole("dialog", { name: `Advance for ${ACT}` });
  // The first press comes before there is anybody to ask. Once the main contact has been added,
  // the second one leads to sending.
  await press(advance, "Ask their team");
  await press(advance, "Add");
  await advance.getByText("Main contact").waitFor();
  await press(advance, "Ask their team");
  await answer(page, "Send");

  // Steps back from the contract to the mailbox, where the letter about the advance is now to be
  // found.
  await agent.goBack();
  await visit(agent, "Mailbox");
  await (await letterTo(agent, AGENT.email)).getByRole("link").click();
  const hospitality = agent.getByRole("form", { name: "Hospitality and catering" });
  await type(hospitality, { "Hospitality rider": "A hot meal", "Dietary needs": "Two vegans" });
  await press(hospitality, "Mark this section complete");
  await openTab(page, "Advance");
  // What the agent completed has to reach the dialog that the producer kept open.
  await shows(advance, "Their team says it's complete");
  await press(advance, "Close");
}

async function scheduleSet(page: Page) {
  await openSection(page, "Programme", "Schedule");
  await press(page, "Add Performance");
  const form = dialogOf(page);
  await pick(page, form, "Artists", ACT);
  // Closes the list of artists, which would otherwise lie over the fields that follow.
  await page.keyboard.press("Escape");
  // Nobody typed this date: it comes with the artist, and differs from the festival's first day.
  await shows(form, `12 June ${YEAR}`);
  await pick(page, form, "Stage", STAGE);
  await typeDate(form.getByLabel("Start", { exact: true }), "21:30");
  await typeDate(form.getByLabel("End", { exact: true }), "22:45");
  await finish(page, "Add Performance");
  await openSection(page, "Programme", "Artists");
  // One row brings together the time and stage from the schedule and the fee from the offer.
  await shows(rowOf(page, ACT), `12 Jun ${YEAR}, 21:30`, STAGE, "£2,500.00");
}

async function publishLineup(page: Page, agent: Page) {
  await openSection(page, "Programme", "Public line-up");
  await page.getByRole("switch", { name: `Show ${ACT} on your public line-up` }).click();
  // Runs twice, and closes its closing message each time so that the page behind can be used
  // again.
  const publish = async () => {
    await press(page.getByRole("main"), "Publish");
    await answer(page, "Publish");
    await page.getByRole("dialog", { name: "Your line-up is live" }).getByText("Close").click();
  };
  await publish();
  // Read after the first publishing but pasted after the second, so the same snippet has to show
  // the newer time.
  const timetable = await page.getByRole("code").first().innerText();

  // Its set moves: the act's team reads it at once, the public once it is published again.
  await openSection(page, "Programme", "Schedule");
  // The set lasts 75 minutes. Moving only its start to 20:45 must carry the end along, to 22:00.
  await button(page, `${ACT} 21:30 – 22:45`).click();
  await press(page, "Edit performance");
  await typeDate(dialogOf(page).getByLabel("Start", { exact: true }), "20:45");
  await answer(page, "Save");
  const details = page.getByRole("dialog", { name: "Performance details" });
  await details.getByText("20:45 – 22:00").waitFor();
  await press(details, "Close");
  await agent.reload();
  // Polls because the field may exist before its value has been loaded.
  await expect.poll(() => field(agent, "Set time").inputValue(), { timeout: PATIENCE }).toBe("20:45");

  // The agent already reads 20:45 at this point, while the public line-up still waits to be
  // published.
  await page.getByText("1 change isn't public yet. Publish to show it.").waitFor();
  await follow(page.getByRole("main").getByRole("note"), "Public line-up");
  await publish();
  await agent.goto(`${dashboard.server.url}/_outside/your-website`);
  await type(agent, { Snippet: timetable });
  await press(agent, "Put it on the website");
  // The weekday of 12 June depends on the year, so the date is accepted with or without one.
  await shows(agent.getByRole("article"), ACT, /Sat.* 12 June at 20:45|12 June at 20:45/, STAGE);
}
