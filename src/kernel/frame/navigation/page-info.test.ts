/*
 * Runs `getPageInfoData` on sample paths, with the path as the name of each test.
 */
import { expect, test } from "vitest";
import { getPageInfoData, type PageInfo } from "./page-info";

// `toMatchObject` compares only the fields a row lists. "/events" must not count as "/event",
// while "/tours" sets `isTourPage` too, since that flag looks for "/tour" anywhere.
test.each<[string, Partial<PageInfo>]>([
  ["/event/42/v2/orders/17", { itemId: "42", page: "orders", isEventPage: true }],
  ["/event/42/travel", { page: "travel" }],
  ["/brand/7/intelligence/concierge", { itemId: "7", page: "intelligence/concierge/widgets" }],
  ["/brand/7/banking/events/3", { page: "banking/events" }],
  ["/brand/5/ads", { isBrandPage: true, isAdsPage: true }],
  ["/brand/5/tournaments", { itemId: "5", page: "tournaments" }],
  ["/brand/new", { itemId: "", isNewBrandPage: true }],
  ["/events", { isEventsPage: true, isEventPage: false, isHome: false }],
  ["/tours", { isToursPage: true, isTourPage: true, itemId: "" }],
  ["/settings", { isHome: true }],
])("%s", (path, info) => expect(getPageInfoData({ path })).toMatchObject(info));
