import { expect, it } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

it("speaks another language at once and after a reload, and then loads no texts but its own", async () => {
  const page = await dashboard.openSignedIn("/event/101/tickets");
  await page.getByText("Ticket Types").first().waitFor();
  await page.locator("button.account-row").click();
  await page.getByRole("menuitem", { name: "Language" }).click();
  await page.getByRole("button", { name: "Deutsch" }).click();

  const isGerman = async () => {
    await page.getByRole("heading", { name: "Ticketarten" }).waitFor();
    await page.getByRole("link", { name: "Veranstaltungen" }).first().waitFor();
    await expect.poll(() => page.title()).toContain("Tickets");
  };
  await isGerman();
  const texts: string[] = [];
  page.on("request", (request) => texts.push(...(/texts-[^/]+\/([^/]+)/.exec(request.url())?.slice(1) ?? [])));
  await page.reload();
  await isGerman();
  expect(new Set(texts)).toEqual(new Set(["de"]));
});

it.each([
  [1, "Anmelden"],
  [2, "Sign in"],
])("signs in although its texts fail %i times, in English if need be", async (failures, button) => {
  const context = await dashboard.browser.newContext({ locale: "de" });
  const asked: string[] = [];
  await context.route("**/de/*.json", (route) => {
    asked.push(route.request().url());
    const attempts = asked.filter((url) => url === asked.at(-1)).length;
    return attempts > failures ? route.continue() : route.abort();
  });
  const page = await dashboard.open("/", { context });
  const submit = page.locator("button[type=submit]");
  await submit.waitFor();
  expect(await submit.textContent()).toBe(button);
});

it("fetches a catalogue whole, once, where the build didn't see that a page names one of its sections", async () => {
  // Its console tells of the missing texts, which fails the tests of other pages.
  const page = await dashboard.browser.newPage({ locale: "de" });
  const whole: string[] = [];
  await page.route(/\/de\/.*auth.*\.json$/, async (route) => {
    if (route.request().url().includes("-whole")) return whole.push(route.request().url()) && route.continue();
    const answer = await route.fetch();
    const texts = JSON.stringify(await answer.json()).replaceAll('"newSignin":', '"unseen":');
    return route.fulfill({ response: answer, body: texts });
  });
  await page.goto(`${dashboard.server.url}/welcome/sign-in`);
  await page.getByText("Melden Sie sich an, um Ihre Veranstaltungen").waitFor();
  await page.getByRole("button", { name: "Weiter", exact: true }).waitFor();
  expect(whole).toHaveLength(1);
});
