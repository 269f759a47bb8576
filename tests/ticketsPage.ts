/*
 * Helpers for tests of an event's tickets page. One puts the ticket types in the world back to
 * their seeds, another opens the page afresh, and the rest find or press things on it by
 * accessible name. A single click goes through `press`, which `answer` and `choose` narrow to a
 * dialog or to a row's menu.
 */
import type { Locator, Page } from "playwright-core";
import { ticketTypes } from "../local-api/tickets/inventory.ts";
import { seedTicketTypes } from "../local-api/tickets/seed.ts";
import type { World } from "../local-api/world.ts";
import type { Dashboard } from "./dashboard.ts";

/** Gives each test, and each second try, the ticket types that the first one had. */
export function seedTypesAgain(world: World): void {
  // Removal comes first, so that types which an earlier test added or changed don't survive beside
  // the seeds.
  for (const { id } of ticketTypes(world).all()) ticketTypes(world).remove(id);
  for (const row of seedTicketTypes(world.events.all())) ticketTypes(world).add(row);
}

/** The tickets page of an event, in place of the pages of earlier tests. */
export async function openTickets(dashboard: Dashboard, eventId: string, query = "", width = 1280): Promise<Page> {
  await dashboard.closePages();
  const page = await dashboard.openSignedIn(`/event/${eventId}/tickets${query}`, { width, height: 1000 });
  await page.getByRole("tabpanel").waitFor({ timeout: 30_000 });
  return page;
}

export const sectionOf = (page: Page, title: string) => page.getByRole("region", { name: title, exact: true });

export const namesIn = (page: Page, title: string) =>
  page.getByRole("list", { name: title, exact: true }).getByRole("heading").allTextContents();

export const rowOf = (page: Page, name: string) =>
  page.getByRole("listitem").filter({ has: page.getByRole("heading", { name, exact: true }) });

export const press = (within: Page | Locator, name: string) =>
  within.getByRole("button", { name, exact: true }).click();

/**
 * A confirmation can lie over another dialog, so the last dialog in the document is the one that
 * gets the answer.
 */
export const answer = (page: Page, name: string) => press(page.getByRole("dialog").last(), name);

export async function choose(page: Page, name: string, entry: string): Promise<void> {
  await press(page, `More actions: ${name}`);
  await page.getByRole("menuitem", { name: entry }).click();
}

/** Answers the next such request with a refusal. */
export async function refuseOnce(page: Page, method: string, path: RegExp, message: string): Promise<void> {
  // The route stays in place after the refusal. Later requests, and those with another method,
  // fall through to other handlers or the server, so a retry succeeds.
  let isSpent = false;
  await page.route(path, (route) => {
    if (isSpent || route.request().method() !== method) return route.fallback();
    isSpent = true;
    return route.fulfill({ status: 422, json: { message } });
  });
}
