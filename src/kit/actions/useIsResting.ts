import { useDebouncedValue } from "../browser/useDebouncedValue";

const REST_MS = 600;

/**
 * Whether a button has only just changed what it does, by the user's tap or by a colleague's. A second tap was meant for
 * the step before, such as "Standby", and mustn't meet the "Go live" that stands there by now.
 */
export const useIsResting = (step: unknown): boolean => useDebouncedValue(step, REST_MS) !== step;
