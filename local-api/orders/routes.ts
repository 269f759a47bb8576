/*
 * Gathers the functions that add the routes for orders and what goes with them, such as customers,
 * invitations and files, into one list, so that the API can take them all together.
 */
import type { AddRoutes } from "../api.ts";
import { addGuestTicketRoutes } from "./guest-tickets.ts";
import { addDelegationRoutes } from "./delegations.ts";
import { addInvitationRoutes } from "./invitations.ts";
import { addOrderChangeRoutes } from "./order-changes.ts";
import { addOrderFileRoutes } from "./order-files.ts";
import { addOrderRoutes } from "./orders.ts";
import { addCustomerRoutes } from "./customers.ts";
import { addGroupBookingRoutes } from "./group-bookings.ts";

export const orderRoutes: AddRoutes[] = [
  addGroupBookingRoutes,
  addCustomerRoutes,
  addOrderRoutes,
  addOrderChangeRoutes,
  addOrderFileRoutes,
  addDelegationRoutes,
  addInvitationRoutes,
  addGuestTicketRoutes,
];
