/*
 * Collects the functions that add the routes and steps of an event's settings into one list, so
 * that a caller can run them all alike without knowing the separate modules.
 */
import type { AddRoutes } from "../../api.ts";
import { addAgreementStep } from "./agreement.ts";
import { addCustomFieldRoutes } from "./custom-fields.ts";
import { addNftContractRoutes } from "./nft-contracts.ts";
import { addPasswordRoutes } from "./passwords.ts";
import { addSellingChannelRoutes } from "./selling-channels.ts";
import { addSupportContactRoutes } from "./support.ts";
import { addWalletPassRoutes } from "./wallet-passes.ts";

export const settingsRoutes: AddRoutes[] = [
  addAgreementStep,
  addCustomFieldRoutes,
  addNftContractRoutes,
  addPasswordRoutes,
  addSellingChannelRoutes,
  addSupportContactRoutes,
  addWalletPassRoutes,
];
