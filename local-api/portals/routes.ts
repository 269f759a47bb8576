/*
 * Gathers into one array the functions that add the portal pages' routes, so that the API can run
 * them without knowing the pages; a function imported here but left out of the array adds nothing.
 */
import type { AddRoutes } from "../api.ts";
import { addAdvanceLink } from "./advance.ts";
import { addApproverLink } from "./approver.ts";
import { addContractLink } from "./contract.ts";
import { addLinksPage } from "./links-page.ts";
import { addOrganisationLink } from "./organisation.ts";
import { addPackLink } from "./pack.ts";
import { addReviewLink } from "./review.ts";
import { addTradeApplicationLink } from "./trade-application.ts";
import { addTraderLink } from "./trader.ts";

export const portalRoutes: AddRoutes[] = [
  addLinksPage,
  addApproverLink,
  addReviewLink,
  addContractLink,
  addAdvanceLink,
  addPackLink,
  addOrganisationLink,
  addTraderLink,
  addTradeApplicationLink,
];
