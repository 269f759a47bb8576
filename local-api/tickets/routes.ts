import type { AddRoutes } from "../api.ts";
import { addAddOnRoutes } from "./add-ons.ts";
import { addSalesControlRoutes } from "./sales-control.ts";
import { addSeatMapCreator } from "./seat-map-creator.ts";
import { addSeatMapRoutes } from "./seat-maps.ts";
import { addSlotRemovalRoutes } from "./slot-removal.ts";
import { addTicketDesignRoutes } from "./ticket-designs.ts";
import { addTicketTypeRoutes } from "./ticket-types.ts";
import { addPaymentPlanRoutes } from "./payment-plans.ts";

export const ticketRoutes: AddRoutes[] = [
  addAddOnRoutes,
  addSalesControlRoutes,
  addSeatMapCreator,
  addSeatMapRoutes,
  addSlotRemovalRoutes,
  addTicketDesignRoutes,
  addTicketTypeRoutes,
  addPaymentPlanRoutes,
];
