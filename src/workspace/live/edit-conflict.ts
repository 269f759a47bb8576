import { onUserChange } from "@/kernel/session/sign-out-steps";
import { sharedValue } from "@/kit/browser/shared-value";

/** A change that lost against somebody else's. Their version is shown by now. */
export interface EditConflict {
  /** The kind of record in words, such as "Artist". */
  entityLabel: string;
  /** Makes the user's own change on top of their version; null where that can't be done. */
  reapply: (() => void) | null;
}

/** What `EditConflictDialog` asks about. */
export const editConflict = sharedValue<EditConflict | null>(null);
onUserChange((hasAnotherCome) => hasAnotherCome && editConflict.set(null));

/** Conflicts that come while one is open are settled with it. */
export function openEditConflict(next: EditConflict): void {
  const open = editConflict.get()?.reapply;
  const reapply =
    open && next.reapply
      ? () => {
          open();
          next.reapply?.();
        }
      : next.reapply;
  editConflict.set({ ...next, reapply });
}
