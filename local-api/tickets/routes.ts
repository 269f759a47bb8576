/*
 * Gathers the functions that add the ticket routes into one flat list.
 */
import type { AddRoutes } from "../api.ts";
import { addAddOnRoutes } from "./add-ons.ts";
import { addCategoryRoutes } from "./categories.ts";
import { passRoutes } from "./passes/routes.ts";
import { addSalesControlRoutes } from "./sales-control.ts";
import { addSeatMapCreator } from "./seat-map-creator.ts";
import { addSeatChartRoutes } from "./seating/chart-routes.ts";
import { addSeatMapRoutes } from "./seating/drawing-routes.ts";
import { addSeatInvitationRoutes } from "./seating/invitations.ts";
import { addSeatRoutes } from "./seating/map-routes.ts";
import { addSeatChartProvider } from "./seating/provider.ts";
import { addSlotRemovalRoutes } from "./slot-removal.ts";
import { addTicketDesignRoutes } from "./ticket-designs.ts";
import { addTicketTypeRoutes } from "./ticket-types.ts";
import { addPaymentPlanRoutes } from "./payment-plans.ts";
import { addAuctionRoutes } from "./auctions.ts";
import { addAuctionPage } from "./auction-page.ts";
import { addQuickBuyLinkRoutes } from "./quick-buy-links.ts";

/**
 * Hono runs handlers that match the same request in the order they were added, so the order here
 * can matter once the list is run from top to bottom: the orders route of addSalesControlRoutes,
 * for one, hands requests on to a later handler. passRoutes is a list itself and is spread to keep
 * this one flat.
 */
export const ticketRoutes: AddRoutes[] = [
  addAddOnRoutes,
  addCategoryRoutes,
  ...passRoutes,
  addSalesControlRoutes,
  addSeatChartProvider,
  addSeatChartRoutes,
  addSeatInvitationRoutes,
  addSeatMapCreator,
  addSeatMapRoutes,
  addSeatRoutes,
  addSlotRemovalRoutes,
  addTicketDesignRoutes,
  addTicketTypeRoutes,
  addPaymentPlanRoutes,
  addAuctionRoutes,
  addAuctionPage,
  addQuickBuyLinkRoutes,
];
