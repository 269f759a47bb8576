/*
 * Collects the functions that add the payee list, sign-off and statement routes.
 */
import type { AddRoutes } from "../../api.ts";
import { addPayeeListRoutes } from "./payees.ts";
import { addSignOffRoutes } from "./sign-off-routes.ts";
import { addStatementRoutes } from "./statement-routes.ts";

export const payoutRoutes: AddRoutes[] = [addPayeeListRoutes, addSignOffRoutes, addStatementRoutes];
