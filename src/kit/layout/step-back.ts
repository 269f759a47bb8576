import { createContext } from "react";

/**
 * Steps back in the tab's history to a list from which the user came to a page, and to its place and filters with it.
 * False where they came another way. The frame provides it, since it follows the history.
 */
export const StepBackContext = createContext<(list: string) => boolean>(() => false);
