import { Badge } from "./Badge";

/** The badge, under the name that the desk screens know it by. */
export const KitPill = Badge;
