/*
 * Lists the functions that add the outside pages and scripts to the app. Order matters where paths
 * overlap: addShop ends in a catch-all under SHOP_PATH, which answers before later routes could,
 * except below its resources.
 */
import type { AddRoutes } from "../api.ts";
import { addAcquisition } from "./acquisition.ts";
import { addClockPage } from "./clock-page.ts";
import { addConnectPage } from "./connect.ts";
import { addDoor } from "./door.ts";
import { addIndexPage } from "./index-page.ts";
import { addMailbox } from "./mailbox.ts";
import { addMaps } from "./maps.ts";
import { addMeta } from "./meta.ts";
import { addShop } from "./shop.ts";
import { addStaffPage } from "./staff.ts";
import { addYourWebsite } from "./your-website.ts";

export const outsideRoutes: AddRoutes[] = [
  addIndexPage,
  addMailbox,
  addShop,
  addYourWebsite,
  addDoor,
  addClockPage,
  addStaffPage,
  addMaps,
  addMeta,
  addAcquisition,
  addConnectPage,
];
