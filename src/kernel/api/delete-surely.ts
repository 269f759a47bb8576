import { isOutcomeUnknown } from "./failures";
import { isNotFoundError } from "./http-errors";

/** Deletes what may have gone already. A lost answer doesn't tell whether it has; the next one does. */
export async function deleteSurely(remove: () => Promise<unknown>): Promise<void> {
  const again = (failure: unknown) => {
    if (!isOutcomeUnknown(failure)) throw failure;
    return remove();
  };
  await remove()
    .catch(again)
    .catch((failure: unknown) => {
      if (!isNotFoundError(failure)) throw failure;
    });
}
