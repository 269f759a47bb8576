import { createContext } from "react";

/** The id of what names the row or the card that a button stands in. */
export const RowNameId = createContext<string | undefined>(undefined);
