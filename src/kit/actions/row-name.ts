import { createContext } from "react";

/** The id of what names the table's row that an element stands in. */
export const RowNameId = createContext<string | undefined>(undefined);
