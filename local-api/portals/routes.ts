import type { AddRoutes } from "../api.ts";
import { addApproverLink } from "./approver.ts";
import { addLinksPage } from "./links-page.ts";
import { addReviewLink } from "./review.ts";

export const portalRoutes: AddRoutes[] = [addLinksPage, addApproverLink, addReviewLink];
