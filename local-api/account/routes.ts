/*
 * Gathers the functions that add the account and early-access routes.
 */
import type { AddRoutes } from "../api.ts";
import { addAccountRoutes } from "./account.ts";
import { addEarlyAccessRoutes } from "./early-access.ts";

export const accountRoutes: AddRoutes[] = [addAccountRoutes, addEarlyAccessRoutes];
