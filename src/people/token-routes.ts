/*
 * Registers the day sheet as a page reached by token, with its component loaded by dynamic import.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { tokenPage } from "@/portals/token-page";

export const peopleTokenRoutes: AppRoute[] = [
  tokenPage("day-sheet", {
    catalogues: ["eventShowDay", "eventRunningOrder", "eventSmallItems"],
    page: async () => (await import("./show-day/sheets/DaySheetLinkPage")).DaySheetLinkPage,
  }),
];
