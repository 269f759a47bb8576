import { asMomentText } from "@/kit/date-picker/date-values";

/** Another day, "2027-05-01", at the same time of the user's clock. */
export const movedTo = (moment: Date, day: string): Date => new Date(`${day}${asMomentText(moment).slice(10)}`);
