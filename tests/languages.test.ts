/*
 * Checks that the dashboard shows its texts in the right language when they are switched, fail to
 * load, lack a section, or are changed in the page by the browser itself. The first tests watch or
 * alter the requests for text files and then read the screen. The last two change text nodes
 * behind the page's back and then use the same DOM calls that a page makes to update itself. All
 * of them share one `dashboard`, from which each opens its own page.
 */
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
  // German must be on screen before the requests are recorded, or those made by the switch itself
  // would count too.
  await isGerman();
  const texts: string[] = [];
  // Takes the folder after "texts-…/", so ".../texts-x/de/..." gives "de". Other addresses add
  // nothing.
  page.on("request", (request) => texts.push(...(/texts-[^/]+\/([^/]+)/.exec(request.url())?.slice(1) ?? [])));
  await page.reload();
  await isGerman();
  // Also fails if no texts were asked for at all, since the set would then be empty.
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
    // Counts the requests for this same address, this one included. With 1 failure the first is
    // aborted and the second goes through, so German appears; with 2 the second is aborted too,
    // and the page makes do with English.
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
    // `push` returns the new length, which is at least 1, so `&&` goes on to let the request
    // through.
    if (route.request().url().includes("-whole")) return whole.push(route.request().url()) && route.continue();
    const answer = await route.fetch();
    // Renames a section in the smaller files, so the page looks for "newSignin" and doesn't find
    // it. The German texts below can then come only from the whole catalogue.
    const texts = JSON.stringify(await answer.json()).replaceAll('"newSignin":', '"unseen":');
    return route.fulfill({ response: answer, body: texts });
  });
  await page.goto(`${dashboard.server.url}/welcome/sign-in`);
  await page.getByText("Melden Sie sich an, um Ihre Veranstaltungen").waitFor();
  await page.getByRole("button", { name: "Weiter", exact: true }).waitFor();
  expect(whole).toHaveLength(1);
});

it("goes on with the texts that the browser has translated", async () => {
  const page = await dashboard.openSignedIn("/event/101/management/schedule");
  const sets = page.getByText(/^\d+ sets?$/);
  await expect.poll(() => sets.allTextContents()).toEqual(["1 set", "8 sets"]);
  const changed = await page.evaluate(async () => {
    // Does what a browser's translator does: it puts a font element with the text in place of the
    // node. The page's code still holds the old node, which is no longer in the document.
    async function translate(text: Node) {
      const font = document.createElement("font");
      font.textContent = text.nodeValue;
      (text as Text).replaceWith(font);
      // Lets microtasks run before the next step, among them the callbacks of any
      // MutationObserver.
      await Promise.resolve();
    }
    const walker = document.createTreeWalker(document.querySelector("main")!, NodeFilter.SHOW_TEXT);
    const texts: Node[] = [];
    // Collected before any is replaced, as a walker whose current node is taken out loses its
    // place.
    while (walker.nextNode()) texts.push(walker.currentNode);
    for (const text of texts) await translate(text);

    const line = document.createElement("p");
    document.body.append(line);
    const name = line.appendChild(new Text("Gate"));
    // Each change uses `name` although translation has taken it out. In a plain DOM the new value
    // would stay unseen, and inserting before it or removing it would throw.
    const changes = [
      () => (name.nodeValue = "Gate B"),
      () => line.insertBefore(new Text("New: "), name),
      () => line.appendChild(name),
      () => line.removeChild(name),
    ];
    const shown = [];
    for (const change of changes) {
      // Translated again before each change, since the last one may have put the node itself back.
      // The line must read as if nothing had been translated: "Gate B", then "New: Gate B", the
      // same after moving it, and "New: " once it is removed.
      await translate(name);
      change();
      shown.push(line.textContent);
    }
    return shown;
  });
  expect(changed).toEqual(["Gate B", "New: Gate B", "New: Gate B", "New: "]);

  await page.getByPlaceholder("Search").fill("Orchid");
  await expect.poll(() => sets.allTextContents()).toEqual(["1 set"]);
});

it("passes over a text that Firefox has joined to the one before, but over no element", async () => {
  const page = await dashboard.open("/signin");
  await page.getByRole("heading", { level: 1 }).waitFor();
  const [text, failure] = await page.evaluate(() => {
    const [line, joined] = [document.createElement("p"), new Text(" · Hidden")];
    line.append("Gate", joined);
    // Joins both texts into the first node and takes `joined` out, while its words stay in the
    // line.
    line.normalize();
    line.insertBefore(new Text("!"), joined);
    line.removeChild(joined);
    try {
      // An element that isn't a child must still throw, so that real mistakes aren't hidden. If it
      // doesn't, `failure` is undefined and the test fails.
      line.removeChild(document.createElement("b"));
    } catch (error) {
      return [line.textContent, (error as DOMException).name];
    }
    return [line.textContent];
  });
  expect([text, failure]).toEqual(["Gate · Hidden!", "NotFoundError"]);
});
