/*
 * Gathers the functions that add the artists' part of the API into one list, for the code that
 * sets up the API to call. Nothing is registered here: the entries are the functions themselves,
 * and each gets its Api when it is called. Two modules, booked-again.ts and found-acts.ts, are
 * imported without a name, so they count for what they do on loading and have no entry in the
 * list.
 */
import type { AddRoutes } from "../api.ts";
import { addAdvanceRoutes } from "./advance-routes.ts";
import { addAgentPaperRoutes } from "./agent-paper-routes.ts";
import { offerArtistsFile } from "./artists-file.ts";
import { addArtistRoutes } from "./artists.ts";
import { addContractBatchRoutes } from "./contract-batches.ts";
import { addContractRoutes } from "./contract-routes.ts";
import { addContractTemplateRoutes } from "./contract-templates.ts";
import { addDocumentFileRoutes } from "./document-files.ts";
import { addDocumentRoutes } from "./document-routes.ts";
import "./booked-again.ts";
import "./found-acts.ts";
import { addHireGoodsRoutes } from "./hire/goods.ts";
import { addHireLineRoutes } from "./hire/lines.ts";
import { addHireListRoutes } from "./hire/lists.ts";
import { addHirePackageRoutes } from "./hire/packages.ts";
import { addHireSupplierRoutes } from "./hire/suppliers.ts";
import { addHubRoutes } from "./hubs/hub-routes.ts";
import { addLineupRoutes } from "./lineup-routes.ts";
import { addEmailThreadRoutes } from "./mail/email-threads.ts";
import { addMailboxRoutes } from "./mail/mailboxes.ts";
import { addMeetingRoutes } from "./mail/meetings.ts";
import { addPackRoutes } from "./packs/pack-routes.ts";
import { addPaymentsDueRoutes } from "./payments-due.ts";
import { addPurchaseOrderRoutes } from "./purchase-orders.ts";
import { addProgrammeRoutes } from "./programme.ts";
import { addFileRequestRoutes } from "./requests/file-request-routes.ts";
import { addInductionRoutes } from "./requests/inductions.ts";
import { addStaffDocumentRoutes } from "./requests/staff-document-routes.ts";
import { addSessionRoutes } from "./session-routes.ts";
import { addStageRoutes } from "./stages.ts";

/**
 * An import alone adds no routes; a new function has to stand here too. Where two routes match the
 * same path, the one registered first answers, so if the list is run from top to bottom, a
 * function that adds a path with a parameter belongs after one that adds a fixed path of the same
 * shape.
 */
export const artistRoutes: AddRoutes[] = [
  addArtistRoutes,
  offerArtistsFile,
  addStageRoutes,
  addProgrammeRoutes,
  addDocumentRoutes,
  addDocumentFileRoutes,
  addContractTemplateRoutes,
  addContractRoutes,
  addPaymentsDueRoutes,
  addPurchaseOrderRoutes,
  addContractBatchRoutes,
  addAgentPaperRoutes,
  addAdvanceRoutes,
  addHubRoutes,
  addLineupRoutes,
  addMailboxRoutes,
  addEmailThreadRoutes,
  addMeetingRoutes,
  addSessionRoutes,
  addHireListRoutes,
  addHireLineRoutes,
  addHirePackageRoutes,
  addHireSupplierRoutes,
  addHireGoodsRoutes,
  addPackRoutes,
  addFileRequestRoutes,
  addStaffDocumentRoutes,
  addInductionRoutes,
];
