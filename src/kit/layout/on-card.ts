import { createContext } from "react";

/** Whether a card or a dialog is around, so that what stands on it needs no frame of its own. */
export const OnCardContext = createContext(false);
