/*
 * Follows one chat widget from its form to a website. The dashboard page stays open throughout and
 * changes the widget, while its preview frame and a second page in the same browser context show
 * the effect. The steps build on one another: the widget must exist before its preview and snippet
 * can be used, and the later refusals depend on the key and the switch changed just before them.
 */
import { expect, test, vi } from "vitest";
import { HOUR } from "../local-api/clock.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();

test("a new widget chats in its preview and on an allowed site, until its key is rotated or it is disabled", async () => {
  const page = await dashboard.openSignedIn("/brand/10/intelligence/concierge/widgets/new");
  const { origin } = new URL(page.url());
  const press = (name: string) => page.getByRole("button", { name, exact: true }).click();
  const openTab = (name: string) => page.getByRole("tab", { name }).click();

  await page.getByLabel("Widget name").fill("Summer");
  await openTab("Voice & knowledge");
  await press("Parking");
  // Nothing is located here: the keys go to whatever has the focus, so pressing "Parking" must
  // have put it into the answer's field.
  await page.keyboard.type("Use the Mill Lane car park.");
  await openTab("Appearance");
  await page.getByRole("textbox", { name: "Primary color" }).last().fill("#aa0000");
  await openTab("Install");
  await page.getByLabel("Your website URL").fill(origin.replace("127.0.0.1", "my-club.localhost"));
  await press("Create widget");
  await page.waitForURL(/\/edit$/);

  await press("Open preview");
  const frame = page.getByTitle("Concierge widget preview");
  const preview = frame.contentFrame();
  await preview.getByLabel("Message").fill("Where can I park?");
  await preview.getByRole("button", { name: "Send" }).click();
  await preview.getByText("Use the Mill Lane car park.").waitFor();
  // Computed styles give colours as rgb, and #aa0000 is 170, 0, 0.
  expect(await preview.locator("header").evaluate((header) => getComputedStyle(header).backgroundColor)).toBe(
    "rgb(170, 0, 0)",
  );
  // Without this permission the frame has an opaque origin and cannot reach the dashboard's
  // storage or document.
  expect(await frame.getAttribute("sandbox")).not.toContain("allow-same-origin");
  await expect
    .poll(() => page.locator("#container").evaluate((box) => getComputedStyle(box).paddingRight))
    .toBe("420px");
  // The server's clock jumps an hour, which ends the preview's session without a real wait. Saving
  // a change afterwards must bring the preview back with the new title.
  dashboard.server.world.clock.advance(HOUR);
  await preview.getByLabel("Message").fill("Still there?");
  await preview.getByRole("button", { name: "Send" }).click();
  await preview.getByText("This preview has expired.").waitFor();
  await openTab("Appearance");
  await page.getByLabel("Chat header title").fill("Ask Summer");
  await press("Save changes");
  await preview.getByText("Ask Summer").waitFor();
  await press("Close preview");

  await openTab("Install");
  const site = await page.context().newPage();
  async function embedAt(name: string) {
    await site.goto(`${origin}/_outside/your-website`);
    await site.getByLabel("Name").fill(name);
    // The snippet is read from the dashboard at the time of the call, so the Install tab has to be
    // showing.
    await site.getByLabel("Snippet").fill(await page.locator("code").innerText());
    await site.getByRole("button", { name: "Put it on the website" }).click();
  }
  await embedAt("another-club");
  await site.getByText("This site may not load the widget.").waitFor();
  await embedAt("my-club");
  await site.getByRole("button", { name: "Chat with us" }).click();
  await site.getByRole("button", { name: "What's coming up?" }).click();
  await site.getByText(/Tidal Choir: .+ sold by Riverside Hall/).waitFor();

  await press("Advanced");
  await press("Rotate widget key");
  await press("Yes, rotate the key");
  await page.getByText("New widget key generated.").first().waitFor();
  // A reload keeps the snippet pasted earlier, and with it the old key.
  await site.reload();
  await site.getByText("This widget key isn't valid.").waitFor();

  await page.getByLabel("Enabled").first().click();
  await page.getByText("Widget disabled").first().waitFor();
  // Pasting again takes the current snippet, so the refusal comes from the switch and not from the
  // rotated key.
  await embedAt("my-club");
  await site.getByText("This widget is disabled.").waitFor();
});
