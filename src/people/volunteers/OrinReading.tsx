/*
 * Shows a badge while the reading is under way, plain text when it failed, and otherwise a badge
 * coloured by fit.
 */
import { Badge } from "@/kit/badges/Badge";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import type { Volunteer } from "../volunteers";

const FITS = { strong: "success", possible: "pending", unlikely: "silver" } as const;

/** For which role somebody would do, as Orin reads their application. */
export function OrinReading({ reading }: { reading: NonNullable<Volunteer["reading"]> }) {
  const { t } = useVolunteeringLabels();
  const { status, fit, role } = reading;
  if (status === "reading") return <Badge variant="orin" iconName="sparkle" text={t("orin.reading")} />;
  // A fit that has no colour in FITS is shown as failed too.
  if (status === "failed" || !(fit in FITS)) return t("orin.failed");
  return <Badge wrapText variant={FITS[fit as keyof typeof FITS]} text={t(`orin.fit.${fit}`, { role })} />;
}
