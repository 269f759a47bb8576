import { onUserChange } from "@/kernel/session/sign-out-steps";
import { sharedValue } from "@/kit/browser/shared-value";
import { useWorkspace } from "./useWorkspace";

export interface ListExport {
  /** The list's name, such as "volunteers". */
  list: string;
  ids: string[];
  /** What the list is narrowed to, for files that say so. */
  filters: Record<string, string>;
}

/** What `ListExportDialog` offers to download. */
export const listExport = sharedValue<ListExport | null>(null);
onUserChange((hasAnotherCome) => hasAnotherCome && listExport.set(null));

/** For a section's download button: it is there when `canExport`, and opens the dialog for the rows that are shown. */
export function useWorkspaceExport() {
  const { canExport } = useWorkspace();
  return {
    canExport,
    openExport: (list: string, ids: string[], filters: Record<string, string> = {}) =>
      listExport.set({ list, ids, filters }),
  };
}
