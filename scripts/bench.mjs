// `npm run bench`: what the first page weighs, and how quickly the dashboard and its longest table answer.
// `npm run bench -- pages orders` runs only these of the PARTS below.
import { buildPages, compressPages } from "./build-pages.mjs";
import { installChromium, installPackages } from "./install.mjs";

// Static imports are loaded before any line runs, so what needs the installed packages is imported
// with await, after this.
installPackages();
const executablePath = installChromium();
const { chromium } = await import("playwright-core");
const { buildServer } = await import("./build-server.mjs");
const { DESK_LIMIT, FIRST_PAGE_LIMIT, loadFirstPage } = await import("./bench/first-page.mjs");
const { measureColdPage } = await import("./bench/cold-page.mjs");
const { buildGallery } = await import("./bench/gallery.mjs");
const { FRAME_LIMIT, measureLongTable } = await import("./bench/long-table.mjs");
const { measureLargeEvent } = await import("./bench/large-event.mjs");
const { measureManyOrders, measureOrders } = await import("./bench/orders.mjs");
const { measureDoor } = await import("./bench/door.mjs");
const { measureEmailDesigner, measureSending } = await import("./bench/email-designer.mjs");
const { measureSeatMap } = await import("./bench/seat-map.mjs");
const { measureAudience } = await import("./bench/audience.mjs");
const { measurePromotions } = await import("./bench/promotions.mjs");
const { measurePromoters } = await import("./bench/promoters.mjs");
const { measureBatch } = await import("./bench/bank.mjs");
const { measureCommission } = await import("./bench/commission.mjs");
const { measureRewards } = await import("./bench/rewards.mjs");
const { measureSiteEditor } = await import("./bench/site-editor.mjs");
const { measureSearch } = await import("./bench/brands.mjs");
const { measureAssistant } = await import("./bench/assistant.mjs");
const { measureDocuments } = await import("./bench/documents.mjs");
const { measureHire } = await import("./bench/hire.mjs");
const { measureSchedule } = await import("./bench/schedule.mjs");
const { measureHours, measureRota } = await import("./bench/rota.mjs");
const { measureRunOfShow, measureShow } = await import("./bench/show-day.mjs");
const { measureSiteMap } = await import("./bench/site-map.mjs");
const { measureTasks } = await import("./bench/tasks.mjs");
const { measureVenueMonth } = await import("./bench/venue-month.mjs");
const { measureDesk } = await import("./bench/portals.mjs");
const { measureNavigation } = await import("./bench/navigation.mjs");

const asked = process.argv.slice(2);
const isAsked = (part) => !asked.length || asked.includes(part);

console.log("Building…");
await compressPages(buildPages("dist-bench"));
// Only the table part reads the gallery, so other runs save its build and its server.
if (isAsked("table")) buildGallery("dist-bench-gallery");
// Writes dist-server, so the imports of it just below can't come earlier.
await buildServer();
const { addLargeEvent, addManyBrands, addManyMembers, addManyPromotions, addManyReferrers, addSeatedEvents, start } =
  await import("../dist-server/server.mjs");
const { addManyCues, addManyDocuments, addManyHireLines, addManyPlaces, addManySets, addManyShifts } =
  await import("../dist-server/server.mjs");
const { addLargeSite, addManyHolds, addManyTasks, sellOneMore } = await import("../dist-server/server.mjs");
const { addLargeSalesTeam, addManyApplications, switchPromotersOn } = await import("../dist-server/server.mjs");

/**
 * The server runs within this process, so parts can put rows straight into dashboard.world. One
 * world serves all parts, and what one adds is still there for those after it.
 */
const dashboard = await start({ pages: "dist-bench" });
const gallery = isAsked("table") ? await start({ pages: "dist-bench-gallery" }) : undefined;
const browser = await chromium.launch({ executablePath, args: ["--disable-background-networking"] });

// Each page counts as drawn when it shows this text.
const PAGES = {
  Home: { path: "/", text: "The Velvet Foxes" },
  Tickets: { path: "/event/101/tickets", text: "Balcony" },
  "Tickets in Russian": { path: "/event/101/tickets", text: "Balcony", language: "ru" },
  Orders: { path: "/event/101/orders", text: " x Balcony" },
  Performance: { path: "/event/101/performance", text: "Sales by day" },
  "The workspace's Today": { path: "/event/101/management", text: "Not now" },
  "2,600 customers": { path: "/brand/11/customers", text: "Ines Ferreira" },
  "Check-in of 4,434 tickets": { path: "/event/108/checkin", text: "Check-Ins by Day" },
};

/**
 * Prints one aligned line. Without a limit, value > undefined is false, so the figure is only
 * reported. Over a limit the line says so and the exit code becomes 1, but the run goes on: 512 ms
 * against 500 ends in "(limit 500 ms: exceeded)". A value equal to the limit passes.
 */
function print(name, value, unit, limit) {
  const isOver = value > limit;
  const verdict = limit ? `  (limit ${limit} ${unit}${isOver ? ": exceeded" : ""})` : "";
  // Two decimals below 1, for layout shifts such as 0.04, one for kB and none for the rest.
  console.log(
    `${name.padEnd(48)}${value.toFixed(value < 1 ? 2 : unit === "kB" ? 1 : 0).padStart(7)} ${unit}${verdict}`,
  );
  // Sets exitCode and doesn't call exit(), which would stop the remaining parts and skip the
  // closing of browser and servers.
  if (isOver) process.exitCode = 1;
}

/**
 * The keys are the names that the command line takes. Parts run in the order written here,
 * whatever the order asked for, and fill the shared world as they go, so a part moved or added can
 * change the figures of those below it.
 */
const PARTS = {
  // Figures come in bytes and are printed in units of 1,000. Russian is held to the same limit,
  // and the shares by kind have none of their own.
  async "first-page"() {
    const { gzippedBytes, byKind } = await loadFirstPage(browser, dashboard.url);
    print("First page, gzipped", gzippedBytes / 1000, "kB", FIRST_PAGE_LIMIT / 1000);
    for (const [kind, bytes] of Object.entries(byKind)) print(`  of which ${kind}`, bytes / 1000, "kB");
    const russian = await loadFirstPage(browser, dashboard.url, "ru");
    print("First page in Russian, gzipped", russian.gzippedBytes / 1000, "kB", FIRST_PAGE_LIMIT / 1000);
  },
  // Needs the gallery, which is started only if this part is asked for. Only the scrolling has a
  // limit; the other times are just reported.
  async table() {
    const table = await measureLongTable(browser, gallery.url);
    print("10,000 rows: first paint", table.firstPaint, "ms");
    print("10,000 rows: sort", table.sort, "ms");
    print("10,000 rows: search", table.search, "ms");
    print("10,000 rows: longest frame while scrolling", table.longestFrame, "ms", FRAME_LIMIT);
  },
  // Measures each page twice, at the default width and at 380 px. The narrow run counts only for
  // the layout shift, where the worse of both is held to the limit; the rest is from the wide one.
  async pages() {
    console.log("Signed in, at 40 ms and 20 Mbit:");
    for (const [name, page] of Object.entries(PAGES)) {
      const wide = await measureColdPage(browser, dashboard.url, page);
      const narrow = await measureColdPage(browser, dashboard.url, page, 380);
      print(`${name}: with an empty cache`, wide.cold, "ms");
      print(`${name}: one after another`, wide.roundTrips, "round trips", 6);
      print(`${name}: in all`, wide.requests, "requests", 60);
      print(`${name}: weight`, wide.kilobytes, "kB", 450);
      print(`${name}: reload`, wide.reload, "ms", 500);
      print(`${name}: layout shift at 1440 or 380 px`, Math.max(wide.layoutShift, narrow.layoutShift), "", 0.1);
    }
  },
  async navigation() {
    const { nextPage } = await measureNavigation(browser, dashboard.url, PAGES.Home);
    print("From a click in the menu to the next page", nextPage, "ms", 100);
  },
  async portals() {
    const desk = await measureDesk(browser, dashboard.url);
    console.log("A desk on a slow phone, at 150 ms and 1.6 Mbit:");
    print("Hand-out desk: the first scan", desk.firstScan, "ms", 3500);
    // DESK_LIMIT is in bytes, like FIRST_PAGE_LIMIT, hence the division.
    print("Hand-out desk: weight", desk.kilobytes, "kB", DESK_LIMIT / 1000);
  },
  // addLargeEvent returns what it added, so the event is made while the arguments are worked out,
  // before the measuring starts.
  async performance() {
    const arena = await measureLargeEvent(browser, dashboard.url, addLargeEvent(dashboard.world, 50_000));
    print("50,000 order lines: performance page", arena.shown, "ms", 2000);
    print("50,000 order lines: sort", arena.sort, "ms", 200);
  },
  // Two events, since the questions differ: 10,000 orders for how quickly the list answers, 80,000
  // for how long the page freezes and how often it asks again.
  async orders() {
    const orders = await measureOrders(browser, dashboard.url, addLargeEvent(dashboard.world, 10_000).id);
    console.log("An event with 10,000 orders, on this machine's own line:");
    print("Orders: the first 100", orders.first, "ms", 1000);
    print("Orders: all", orders.all, "ms");
    print("Orders: another tab", orders.tab, "ms", 100);
    print("Orders: search", orders.search, "ms", 100);
    const event = addLargeEvent(dashboard.world, 80_000);
    // Handed over as a function, so that the sale can be made while the page is open; the requests
    // of the minute after it are then counted.
    const sellOne = () => sellOneMore(dashboard.world, event);
    const many = await measureManyOrders(browser, dashboard.url, event.id, sellOne);
    console.log("An event with 80,000 orders, in one run:");
    print("Orders: freezes until all are there", many.freezes, "ms", 5000);
    print("Orders: asked for in the minute after a sale", many.requests, "requests", 2);
  },
  // Weighs what is fetched and not the time: within 50 kB, 160,000 tickets can't have been sent in
  // full.
  async door() {
    const door = await measureDoor(browser, dashboard.url, addLargeEvent(dashboard.world, 80_000).id);
    print('160,000 tickets: fetched for "Individual Tickets"', door.kilobytes, "kB", 50);
  },
  async audience() {
    const audience = await measureAudience(browser, dashboard.url, addLargeEvent(dashboard.world, 20_000));
    print("20,000 buyers: clusters on the map", audience.map, "ms", 3000);
    print("30,000 likes: first rows", audience.firstLikes, "ms", 2000);
    print("30,000 likes: all rows", audience.allLikes, "ms");
  },
  // Not in PAGES, so the pages part doesn't measure it; its weight and reload are held to the same
  // limits as there.
  async publishing() {
    const queue = await measureColdPage(browser, dashboard.url, {
      path: "/brand/10/social/publish",
      text: "The running order",
    });
    print("The publish page: weight", queue.kilobytes, "kB", 450);
    print("…: reload", queue.reload, "ms", 500);
  },
  async promotions() {
    addManyPromotions(dashboard.world, "101", 200, 1000);
    const promotions = await measurePromotions(browser, dashboard.url, "101");
    print("200 promotions: shown", promotions.shown, "ms", 2000);
    print("A promotion with 1,000 codes: its editor", promotions.editor, "ms", 300);
  },
  // No limits here, so this part can't fail a run by being slow.
  async documents() {
    addManyDocuments(dashboard.world, "103", 2000);
    const documents = await measureDocuments(browser, dashboard.url, "103");
    print("2,000 documents: shown", documents.shown, "ms");
    print("2,000 documents: one opened", documents.opened, "ms");
  },
  // A name that begins with "…" goes on from the line above it in the output.
  async hire() {
    addManyHireLines(dashboard.world, "103", 1500);
    const hire = await measureHire(browser, dashboard.url, "103");
    print("1,500 hire lines: shown", hire.shown, "ms");
    print("…: one opened", hire.opened, "ms", 300);
    print("…: grouped by supplier", hire.grouped, "ms", 300);
  },
  async schedule() {
    addManySets(dashboard.world, "105", 400);
    const schedule = await measureSchedule(browser, dashboard.url, "105");
    print("A schedule of 400 sets: its first screen", schedule.shown, "ms", 2000);
    print("…: a step of a drag", schedule.dragStep, "ms", 100);
    print("…: one opened", schedule.opened, "ms", 300);
  },
  // The shifts are added once, and the hours lines are measured on the same event, so the second
  // measurement needs the rows of the first.
  async rota() {
    addManyShifts(dashboard.world, "108", 2000);
    const rota = await measureRota(browser, dashboard.url, "108");
    print("A rota of 2,000 shifts: a day of it", rota.shown, "ms", 2000);
    print("…: one opened", rota.opened, "ms", 300);
    const hours = await measureHours(browser, dashboard.url, "108");
    print("Its 6,000 hours lines: the first of them", hours.shown, "ms", 2000);
    print("…: one opened", hours.opened, "ms", 300);
  },
  // The day on which the cues are put is the one that both pages open; with another they would not
  // show this load.
  async cues() {
    const day = "2027-02-01";
    addManyCues(dashboard.world, "101", day, 400);
    const plan = await measureRunOfShow(browser, dashboard.url, "101", day);
    print("A day of 400 cues: its run of show", plan.shown, "ms", 2000);
    print("…: a cue's form", plan.form, "ms", 300);
    const show = await measureShow(browser, dashboard.url, "101", day);
    print("…: now and next", show.shown, "ms", 2000);
    print("…: a cue called", show.called, "ms", 500);
  },
  // Counts elements on the page, not time: 3,500 bounds how much of 600 tasks may be drawn at
  // once.
  async tasks() {
    addManyTasks(dashboard.world, "103", 600);
    const tasks = await measureTasks(browser, dashboard.url, "103");
    print("600 tasks: their timeline", tasks.timeline, "elements", 3500);
    print("…: their board", tasks.board, "elements", 3500);
  },
  async siteMap() {
    addManyPlaces(dashboard.world, "105", 500);
    const map = await measureSiteMap(browser, dashboard.url, "105");
    print("A site map with 500 places: its first screen", map.shown, "ms", 2000);
    // 33 ms a step is about 30 frames a second.
    print("…: a step of a drag", map.dragStep, "ms", 33);
  },
  async venue() {
    addManyHolds(dashboard.world, 400);
    const month = await measureVenueMonth(browser, dashboard.url);
    print("A month with 400 holds: its first screen", month.shown, "ms", 2000);
    print("…: a day's whole week", month.week, "ms", 300);
  },
  async websites() {
    const editor = await measureSiteEditor(browser, dashboard.url, addLargeSite(dashboard.world));
    print("A website with 40 sections on its page: shown", editor.shown, "ms", 2000);
    print("…: a section's form", editor.section, "ms", 300);
    print("…: a key in it", editor.key, "ms", 100);
  },
  async payments() {
    print("A batch of 100 payments: a key in an amount", (await measureBatch(browser, dashboard.url)).key, "ms", 100);
  },
  async rewards() {
    const rewards = await measureRewards(browser, dashboard.url, addManyReferrers(dashboard.world, 5000, 2000));
    print("2,000 referrers: shown", rewards.influencers, "ms", 2000);
    print("3 winners of 5,000 buyers, with the draw's wait", rewards.draw, "ms", 3000);
  },
  // Writing is held to 50 ms a letter or step, while sending includes a wait for the outbox and is
  // allowed seconds. Only the sending needs rows of its own, here an event made for it.
  async email() {
    const designer = await measureEmailDesigner(browser, dashboard.url);
    print("An email of 100 blocks: a typed letter", designer.letter, "ms", 50);
    print("An email of 100 blocks: a step of a drag", designer.dragStep, "ms", 50);
    const sending = await measureSending(browser, dashboard.url, addLargeEvent(dashboard.world, 5900).id);
    print("An email to 5,000: counted and checked", sending.checks, "ms", 2000);
    print("An email to 5,000: sent, with the outbox's wait", sending.sent, "ms", 5000);
  },
  async assistant() {
    const assistant = await measureAssistant(browser, dashboard.url);
    print("500 log entries, a long answer: a typed letter", assistant.letter, "ms", 50);
  },
  async seating() {
    addSeatedEvents(dashboard.world);
    print("2,000 seats: the map is drawn", (await measureSeatMap(browser, dashboard.url)).map, "ms", 2000);
  },
  // The brand looked for is one of those added, so the number added can't drop below it without
  // breaking the search.
  async brands() {
    addManyBrands(dashboard.world, 1200, "11");
    const brands = await measureSearch(browser, dashboard.url, {
      path: "/brands",
      first: "Promoter 1",
      wanted: "Promoter 1111",
    });
    print("1,200 brands: first page", brands.shown, "ms");
    print("1,200 brands: search, with its pause", brands.search, "ms");
  },
  async team() {
    addManyMembers(dashboard.world, 500, "10");
    const team = await measureSearch(browser, dashboard.url, {
      path: "/brand/10/team",
      first: "Mara",
      wanted: "Crew 499",
    });
    print("500 team members: search", team.search, "ms", 100);
  },
  async promoters() {
    addManyApplications(dashboard.world, "101", 4000);
    addLargeSalesTeam(dashboard.world, 2000, 100_000);
    const promoters = await measurePromoters(browser, dashboard.url);
    print("4,000 applications: first page", promoters.applications, "ms", 2000);
    print("2,000 members with 100,000 orders: their report", promoters.report, "ms", 1000);

    // Comes after the report, so that page is measured before this part switches promoters on.
    switchPromotersOn(dashboard.world);
    // Takes the last event in the table, so whatever adds an event just before this line can
    // change what is measured.
    const commission = await measureCommission(browser, dashboard.url, dashboard.world.events.all().at(-1).id);
    print("2,000 promoters' commission: first page", commission.list, "ms");
    print("Statements for 200 of them, until the receipt", commission.statements, "ms");
  },
};

try {
  // A misspelt name stops the run here, before any part, instead of passing without a figure. It
  // is thrown inside the try, so the browser and servers that run already are closed. hasOwn keeps
  // inherited names such as toString from counting as parts.
  const unknown = asked.find((name) => !Object.hasOwn(PARTS, name));
  if (unknown) throw new Error(`There is no part "${unknown}", only ${Object.keys(PARTS).join(", ")}.`);
  console.log("Each time is the median of five runs.");
  // One at a time: parts that ran together would share the processor and disturb each other's
  // times.
  for (const [name, measure] of Object.entries(PARTS)) if (isAsked(name)) await measure();
} finally {
  // Also runs when a part throws. The gallery is undefined unless the table was asked for.
  await Promise.all([browser.close(), dashboard.stop(), gallery?.stop()]);
}
