/*
 * Gathers the functions that add the routes of venue operations into one list, from spaces and
 * holds to the views across events. Running an entry can do more than add paths: addOfferRoutes
 * also arms the closing of offers that are already sent.
 */
import type { AddRoutes } from "../api.ts";
import { addContractsAcrossEvents } from "./across-events/contracts.ts";
import { addPeopleAcrossEvents } from "./across-events/people.ts";
import { addSpendAcrossEvents } from "./across-events/spend.ts";
import { addAttentionRoutes } from "./attention.ts";
import { addCalendarRoutes } from "./calendar.ts";
import { addHoldRoutes } from "./hold-routes.ts";
import { addOfferRoutes } from "./offers/offers.ts";
import { addOfferTemplateRoutes } from "./offers/templates.ts";
import { addSettlementRoutes } from "./settlements/settlements.ts";
import { addSpaceRoutes } from "./space-routes.ts";

export const venueOperationsRoutes: AddRoutes[] = [
  addAttentionRoutes,
  addSpaceRoutes,
  addHoldRoutes,
  addCalendarRoutes,
  addOfferRoutes,
  addOfferTemplateRoutes,
  addSettlementRoutes,
  addContractsAcrossEvents,
  addPeopleAcrossEvents,
  addSpendAcrossEvents,
];
