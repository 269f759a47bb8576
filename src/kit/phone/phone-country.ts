import { createContext } from "react";

/** The code of the country whose phone numbers are typed below it, "GB". */
export const PhoneCountryContext = createContext<string | undefined>(undefined);
