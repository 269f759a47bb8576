// Every page of the route table, opened on the seeded records. One area alone: `npm test -- sweep -t orders`.
import { afterAll, beforeAll, describe, expect, test } from "vitest";
import { areaRoutes, routeAt } from "@/app/route-table";
import type { AppRoute } from "@/kernel/frame/route";
import { addressOf, refusedRoleOf, roleOf, viewsOf } from "./sweep/samples.ts";
import { Sweep, type Sight } from "./sweep/sweep.ts";
import type { Role } from "./visitor.ts";

/**
 * The first two must be the whole heading, while the last may stand anywhere in it.
 */
const DEAD_END = /^404$|^Permission Denied$|went wrong/i;
const NO_PAGE_OF_OURS = /^\/(api|resources|_outside)\//;

const files = import.meta.glob<Record<string, unknown>>("../src/*/routes.ts", { eager: true });
/**
 * A route belongs to the area whose module exports that very object, alone or in a list. In
 * ../src/orders/routes.ts the third part is orders; a route that no module exports falls to app.
 */
const areaOf = (route: AppRoute) =>
  Object.keys(files)
    .find((file) => Object.values(files[file]!).flat().includes(route))
    ?.split("/")[2] ?? "app";
const areas = [...new Set(areaRoutes.map(areaOf))].map((area) => ({
  area,
  routes: areaRoutes.filter((route) => areaOf(route) === area),
}));

const pathOf = (address: string) => address.replace(/[?#].*/, "");

let sweep: Sweep;
beforeAll(async () => void (sweep = await Sweep.start()));
// If the start failed, sweep is still unset and there is nothing to stop.
afterAll(() => sweep?.stop());

/**
 * Holds promises, not results, so tests that run at the same time share one visit to a route. The
 * link tests below reuse these visits too, as the keys are the same route objects. A failed visit
 * stays here until a retry deletes it.
 */
const sights = new Map<AppRoute, Promise<Sight>>();
function sightOf(route: AppRoute): Promise<Sight> {
  if (!sights.has(route)) sights.set(route, sweep.inspect(addressOf(route), roleOf(route)));
  return sights.get(route)!;
}

describe.for(areas)("$area", { concurrent: true }, ({ routes }) => {
  test.for(routes.flatMap(viewsOf))("$path opens cleanly", async (route, { expect, task }) => {
    // A second try looks anew.
    if (task.result?.retryCount) sights.delete(route);
    const { heading, title, faults, links } = await sightOf(route);
    expect.soft(heading, "its heading").toMatch(/\S/);
    expect.soft(heading, "its heading").not.toMatch(DEAD_END);
    if (route.right && route.path !== "/") expect.soft(title, "the document's title names the page").toContain(" | ");
    const broken = links.filter((link) => !routeAt(pathOf(link)) && !NO_PAGE_OF_OURS.test(link));
    expect([...faults, ...broken.map((link) => `a link to no page: ${link}`)].join("\n")).toBe("");
  });

  test.for(routes.filter(refusedRoleOf))("$path refuses a role that may not", async (route, { expect }) => {
    expect(await sweep.headingAt(addressOf(route), refusedRoleOf(route)!)).toBe("Permission Denied");
  });
});

describe.for(areas)("$area", ({ routes }) => {
  // Gives the routes in among to which nothing in from leads. They are compared by page, so routes
  // that share one are reached together. A page's ordinary link to itself doesn't count, but a
  // menu's link does.
  async function unreached(from: AppRoute[], among: AppRoute[]): Promise<AppRoute[]> {
    const leadTo = async (source: AppRoute) => {
      const { links, menuLinks } = await sightOf(source);
      const routesOf = (addresses: string[]) => addresses.map((address) => routeAt(pathOf(address)));
      return [...routesOf(menuLinks), ...routesOf(links).filter((target) => target !== source)];
    };
    const reached = new Set((await Promise.all(from.map(leadTo))).flat().map((route) => route?.page));
    return among.filter((route) => !reached.has(route.page));
  }

  test("a link or a menu leads to each page that isn't marked as unlinked", { timeout: 600_000 }, async () => {
    const fromOutside = await unreached(
      routes,
      routes.filter(({ sample }) => !sample?.unlinked),
    );
    // Only what the area itself doesn't reach is sought from the whole table, which may mean
    // opening every route.
    const lost = fromOutside.length ? await unreached(areaRoutes, fromOutside) : [];
    expect(lost.map(({ path }) => path)).toEqual([]);
  });
});

const LISTS = ["/", "/events", "/events?view=list", "/brand/10/events"];
const EVENT_PAGES = ["/event/102/details", "/event/102/tickets"];

test.concurrent.for<[Role, string[]]>([
  ["owner", [...LISTS, ...EVENT_PAGES]],
  ["promoter", LISTS],
  ["doorStaff", LISTS],
  ["platformStaff", [...LISTS, ...EVENT_PAGES, "/experiences"]],
])(
  "no link or quick action that is shown to %s ends at a missing or refused page",
  { timeout: 300_000 },
  async ([role, pages], { expect }) => {
    const links = await sweep.quickActionPages(role);
    for (const address of pages) links.push(...(await sweep.linksAt(address, role)));

    // Numbers are masked, so /event/101/tickets and /event/102/tickets are one kind. A Map keeps
    // the last value for a key, so reversing the list lets the first address found win.
    const oneOfEachKind = new Map(links.toReversed().map((path) => [path.replaceAll(/\d+/g, ":id"), path]));
    // Leaves out what the sweep opens under this same role; a page swept only under another role
    // is still tried.
    const isSwept = (address: string) =>
      areaRoutes.some((route) => roleOf(route) === role && route === routeAt(pathOf(address)));
    const addresses = [...oneOfEachKind.values()].filter((address) => !isSwept(address));
    const headings = await Promise.all(addresses.map((address) => sweep.headingAt(address, role)));
    // A page without a heading counts as a dead end too.
    const deadEnds = addresses.filter((_, at) => !headings[at] || DEAD_END.test(headings[at]));
    // Without this, a run that collected no links would pass, since it would find no dead ends
    // either.
    expect([...oneOfEachKind.keys()]).toContain("/events");
    expect(deadEnds).toEqual([]);
  },
);
