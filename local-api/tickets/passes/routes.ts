/*
 * Gathers the functions that add the routes for passes, gift cards and memberships, and the pass
 * shop, into one list.
 */
import type { AddRoutes } from "../../api.ts";
import { addEntryPassRoutes } from "./entry-passes.ts";
import { addEventPassRoutes } from "./event-passes.ts";
import { addGiftCardRoutes } from "./gift-cards.ts";
import { addMembershipRoutes } from "./memberships.ts";
import { addPassShop } from "./pass-shop.ts";

export const passRoutes: AddRoutes[] = [
  addEntryPassRoutes,
  addEventPassRoutes,
  addGiftCardRoutes,
  addMembershipRoutes,
  addPassShop,
];
