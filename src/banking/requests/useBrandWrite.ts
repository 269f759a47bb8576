/*
 * Asks one question at each of a write's outcomes: has the page moved to another brand since? If
 * so, a failure is swapped for a cancellation, and a success runs no handler and gives no message.
 * Where no brand is open, `isAwayFrom` answers false and the outcome passes as usual.
 */
import { refresh } from "@/kernel/cache/refresh";
import { useWrite, type Write, type WriteOptions } from "@/kernel/form/useWrite";
import { RequestCancelledError } from "../banking-errors";
import { isAwayFrom } from "../sca";

export interface BrandWriteOptions<Input, Answer> extends WriteOptions<Input, Answer> {
  brandId: string;
}

/** `useWrite` for what belongs to a brand. Its outcome isn't told on another brand's pages, and does nothing there. */
export function useBrandWrite<Input = void, Answer = unknown>(
  options: BrandWriteOptions<Input, Answer>,
): Write<Input, Answer> {
  const { brandId, write, refreshes, success, onSuccess, ...rest } = options;
  return useWrite<Input, Answer>({
    ...rest,
    refreshes,
    async write(input, attempt) {
      try {
        // The `await` keeps a rejection inside this `try`; a bare returned promise would get past
        // the `catch`.
        return await write(input, attempt);
      } catch (failure) {
        if (!isAwayFrom(brandId)) throw failure;
        // Not awaited, so the cancellation below doesn't wait for the refetch.
        if (refreshes) void refresh(typeof refreshes === "function" ? refreshes(input) : refreshes);
        throw new RequestCancelledError();
      }
    },
    onSuccess: (answer, input) => (isAwayFrom(brandId) ? undefined : onSuccess?.(answer, input)),
    success(answer, input) {
      if (isAwayFrom(brandId)) return undefined;
      return typeof success === "function" ? success(answer, input) : success;
    },
  });
}
