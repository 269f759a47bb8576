import type { AddRoutes } from "../api.ts";
import { addApproverLink } from "./approver.ts";
import { addLinksPage } from "./links-page.ts";

export const portalRoutes: AddRoutes[] = [addLinksPage, addApproverLink];
