/*
 * Builds the ordered list of tabs for an artist's profile: four fixed ones, then one for each
 * event management module. Each entry carries its value, the key of its label, the component to
 * show and, where needed, a test of the viewer's permissions.
 */
import type { ComponentType } from "react";
import { EM_MODULES, type EmModule } from "@/workspace/modules";
import type { RolePermissions } from "@/workspace/role-permissions";
import type { ArtistBooking } from "../artists";
import { ArtistDocumentsTable } from "../documents/ArtistDocumentsTable";
import { ArtistAdvance } from "../advancing/ArtistAdvance";
import { ArtistActivityLog } from "./ArtistActivityLog";
import { ArtistOverview } from "./ArtistOverview";
import { ModuleWorkspace } from "./ModuleWorkspace";

interface ProfileTab {
  value: string;
  /** The text that names it, in the catalogue `eventManagement`. */
  label: string;
  Content: ComponentType<{ artist: ArtistBooking; path: string }>;
  /**
   * Left out or undefined where a tab sets no condition of its own; of the module tabs only
   * "finance" sets one.
   */
  isOpenTo?: (permissions: RolePermissions) => boolean;
}

const moduleTab = (module: EmModule): ProfileTab => ({
  value: module,
  label: `modules.${module}`,
  // This component is made once, when the list is built. Made anew during a render it would be a
  // new type to React, which would remount the workspace and lose its state.
  Content: ({ artist }) => <ModuleWorkspace artist={artist} module={module} />,
  isOpenTo: module === "finance" ? ({ canViewFinance }) => canViewFinance : undefined,
});

/** The tabs of an artist's profile, in their order. */
export const PROFILE_TABS: ProfileTab[] = [
  { value: "overview", label: "artists.tabs.overview", Content: ArtistOverview },
  { value: "activityLog", label: "artists.tabs.activityLog", Content: ArtistActivityLog },
  { value: "documents", label: "artists.tabs.documents", Content: ArtistDocumentsTable },
  { value: "advancing", label: "eventAdvancing:title", Content: ArtistAdvance },
  ...EM_MODULES.map(moduleTab),
];
