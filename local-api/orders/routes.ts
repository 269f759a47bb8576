import type { AddRoutes } from "../api.ts";
import { addGuestTicketRoutes } from "./guest-tickets.ts";

export const orderRoutes: AddRoutes[] = [addGuestTicketRoutes];
