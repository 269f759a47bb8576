import type { AddRoutes } from "../api.ts";
import { addAccountRoutes } from "./accounts/accounts.ts";
import { addAutoReply } from "./accounts/auto-reply.ts";
import { activityRoutes } from "./activity/routes.ts";
import { assistantRoutes } from "./assistant/routes.ts";
import { audiencesRoutes } from "./audiences/routes.ts";
import { campaignsRoutes } from "./campaigns/routes.ts";
import { commentsRoutes } from "./comments/routes.ts";
import { fansRoutes } from "./fans/routes.ts";
import { graphRoutes } from "./graph/routes.ts";
import { inboxRoutes } from "./inbox/routes.ts";
import { insightsRoutes } from "./insights/routes.ts";
import { plansRoutes } from "./plans/routes.ts";
import { publishRoutes } from "./publish/routes.ts";
import { updatesRoutes } from "./updates/routes.ts";
import { workRoutes } from "./work/routes.ts";
import { workflowsRoutes } from "./workflows/routes.ts";
import { addAccountPosts } from "./network/account-posts.ts";
import { addFansPage } from "./network/fans-page.ts";
import { addSocialLinks } from "./network/links.ts";
import { addRevisionRoute } from "./network/revisions.ts";

export const socialRoutes: AddRoutes[] = [
  addFansPage,
  addSocialLinks,
  addRevisionRoute,
  addAccountPosts,
  addAccountRoutes,
  addAutoReply,
  ...activityRoutes,
  ...assistantRoutes,
  ...audiencesRoutes,
  ...campaignsRoutes,
  ...commentsRoutes,
  ...fansRoutes,
  ...graphRoutes,
  ...inboxRoutes,
  ...insightsRoutes,
  ...plansRoutes,
  ...publishRoutes,
  ...updatesRoutes,
  ...workRoutes,
  ...workflowsRoutes,
];
