import { expect, test } from "vitest";
import { messagesOf } from "../local-api/outside/messages.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

test("Orin designs an e-mail, which is tested and sent once", async () => {
  const letters = () => messagesOf(dashboard.server.world).all(({ subject }) => subject.startsWith("News from"));
  const before = letters().length;
  const page = await dashboard.openSignedIn("/event/101/messaging");
  const press = (name: string | RegExp) => page.getByRole("button", { name, exact: true }).last().click();
  await press("New email");
  await press(/Let Orin design it/);
  await page.getByText("Orin's draft is ready").waitFor();
  await press("Open the visual builder");
  await page.getByRole("dialog").getByText("Hello").first().waitFor();
  await press("Done");
  await press("Send a test");
  await press("Send test");
  await page.getByText("Test sent to mara@lanternhall.example.").waitFor();

  await press("Send now");
  await page.getByText("You can't undo this.").waitFor();
  await page.getByRole("button", { name: "Send now" }).last().dblclick();
  await page.getByText(/Mara Lindqvist sent this on/).waitFor();
  const arrived = letters().slice(before);
  expect(arrived.length).toBeGreaterThan(50);
  expect(new Set(arrived.map(({ to }) => to)).size).toBe(arrived.length);
  expect(arrived[0]!.html).toMatch(/Hello \p{L}/u);
});

test("an event whose name is a link makes the page no wider than a phone", async () => {
  const displayName = "https://www.harbourlanternhall.example/whatson/winterlightsopeningnightwithfriends2027";
  dashboard.server.world.events.change("101", { displayName });
  const page = await dashboard.openSignedIn("/brand/10/messaging", { width: 380 });
  await page.getByText(displayName).first().waitFor();
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(380);
});
