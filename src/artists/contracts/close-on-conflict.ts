import { isVersionConflict } from "@/kernel/api/failures";

/** A dialog that doesn't hear of a conflict closes over the newer version, and a toast says so. */
export function closeOnConflict(failure: unknown): void {
  if (!isVersionConflict(failure)) throw failure;
}
