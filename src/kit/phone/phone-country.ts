import { createContext } from "react";

/** The country whose phone numbers are typed below it, by its code or its English name. */
export const PhoneCountryContext = createContext<string | null | undefined>(undefined);
