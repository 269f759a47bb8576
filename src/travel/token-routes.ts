/*
 * Opens two pages by a token, a rooming list and a driver's day, each imported only when its
 * `page` function is called.
 */
import type { AppRoute } from "@/kernel/frame/route";
import { tokenPage } from "@/portals/token-page";

export const travelTokenRoutes: AppRoute[] = [
  tokenPage("rooming-list", {
    catalogues: ["eventManagement"],
    page: async () => (await import("./stays/RoomingListLinkPage")).RoomingListLinkPage,
  }),
  tokenPage("driver-day", {
    catalogues: ["eventManagement"],
    page: async () => (await import("./transport/DriverDayPage")).DriverDayPage,
  }),
];
