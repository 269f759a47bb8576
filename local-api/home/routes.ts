import type { Api } from "../api.ts";
import { addCardStatsRoutes } from "./card-stats.ts";
import { addDuplicateRoutes } from "./duplicate.ts";
import { addMyInvitationRoutes } from "./invitations.ts";
import { addEventNoteRoutes } from "./notes.ts";
import { addPlxImportRoutes } from "./plx-import.ts";
import { addPosterRoutes } from "./posters.ts";
import { addQuickActionRoutes } from "./quick-actions.ts";
import { addWelcomeBackRoutes } from "./welcome-back.ts";
import { addWelcomeRoutes } from "./welcome.ts";

export function addHomeRoutes(api: Api): void {
  addCardStatsRoutes(api);
  addDuplicateRoutes(api);
  addEventNoteRoutes(api);
  addMyInvitationRoutes(api);
  addPlxImportRoutes(api);
  addPosterRoutes(api);
  addQuickActionRoutes(api);
  addWelcomeBackRoutes(api);
  addWelcomeRoutes(api);
}
