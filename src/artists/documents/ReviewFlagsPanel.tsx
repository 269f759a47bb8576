/*
 * Lists the flags raised on a contract, gravest first, with a small drawing beside those that
 * carry a radius. The sorting and the reading of a severity come from the extracted-facts helpers,
 * and the resulting severity picks both the word and the colour. Values inside a flag are loosely
 * typed, so they are checked or converted here before they reach the page or the drawing.
 */
import { useTranslation } from "react-i18next";
import { toFiniteNumber } from "@/kernel/api/loose-values";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import type { ExtractedDataPoint } from "@/workspace/field-records";
import { bySeverity, severityOf } from "./extracted-facts";

/**
 * Keyed by lower-case severity, as severityOf returns it. Partial makes a lookup possibly
 * undefined, so the type checker keeps the fallback in colorOf honest.
 */
const COLORS: Partial<Record<string, string>> = {
  critical: "tw:text-danger",
  high: "tw:text-danger",
  medium: "tw:text-caution",
  low: "tw:text-ink-soft",
};
/**
 * An unknown severity such as "severe" gets the colour of "medium", which matches the label: its
 * translation falls back to the medium key too. In the order, however, it comes after "low".
 */
const colorOf = (severity: string) => COLORS[severity] ?? "tw:text-caution";

/** What to look at in a contract before it is signed. */
export function ReviewFlagsPanel({ flags }: { flags: readonly ExtractedDataPoint[] }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents.flags" });
  return (
    <section className="tw:rounded-control tw:border tw:border-caution-line tw:bg-caution-soft tw:p-4">
      <h3 className="tw:flex tw:items-center tw:gap-2 tw:text-sm tw:font-semibold">
        <Icon name="warning" size={14} className="tw:text-caution" />
        {t("title", { count: flags.length })}
      </h3>
      <ul className="tw:flex tw:flex-col tw:divide-y tw:divide-caution-line">
        {bySeverity(flags).map((flag) => {
          // The clause and the summary are printed if they are non-empty strings; a number or an
          // object there is passed over instead of being rendered.
          const { summary, clauseRef, radiusKm, durationDays } = flag.entityValue;
          const severity = severityOf(flag);
          // The drawing depends on a null check and not on truthiness, so a radius of 0 would
          // still be drawn.
          const radius = toFiniteNumber(radiusKm);
          return (
            <li key={flag.id} className="tw:flex tw:items-center tw:gap-4 tw:py-3 tw:last:pb-0">
              <div className="tw:min-w-0 tw:grow tw:wrap-anywhere">
                <span className={cn("tw:mr-2 tw:text-xs tw:font-semibold", colorOf(severity))}>
                  {t([`severities.${severity}`, "severities.medium"])}
                </span>
                <span className="tw:font-medium">{flag.entityLabel}</span>
                {typeof clauseRef === "string" && clauseRef && <span className="tw:text-ink-soft"> · {clauseRef}</span>}
                {typeof summary === "string" && summary && <div className="tw:text-sm">{summary}</div>}
              </div>
              {radius != null && (
                <ExclusivityRadiusGraphic
                  radiusKm={radius}
                  durationDays={toFiniteNumber(durationDays) ?? undefined}
                  severity={severity}
                />
              )}
            </li>
          );
        })}
      </ul>
    </section>
  );
}

interface ExclusivityRadiusGraphicProps {
  radiusKm: number;
  /**
   * When it is missing or 0, the caption at the bottom and the matching part of the spoken label
   * are both left out.
   */
  durationDays?: number;
  severity?: string;
}

/** A picture of an exclusivity clause, the same size whatever its radius. */
function ExclusivityRadiusGraphic({ radiusKm, durationDays, severity = "high" }: ExclusivityRadiusGraphicProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents.flags" });
  // The distance is translated first because it is used twice: on its own in the drawing, and as a
  // value inside the label for screen readers.
  const distance = t("distance", { count: radiusKm });
  const days = durationDays ? t("window", { count: durationDays }) : undefined;
  // The geometry below is fixed around the centre (70, 65). The dashed ring has radius 55, so it
  // meets the line's end at x = 125, and the four ticks straddle it, as from 122 to 128 on the
  // right. Moving the centre or changing that radius means moving the ticks and texts as well.
  const label = t("radius", { distance });
  return (
    <svg
      width={140}
      height={130}
      viewBox="0 0 140 130"
      role="img"
      aria-label={days ? `${label}, ${days}` : label}
      className={cn("tw:shrink-0 tw:font-[Inter_Tight,sans-serif] tw:max-sm:hidden", colorOf(severity))}
    >
      <g fill="none" stroke="currentColor">
        <circle cx={70} cy={65} r={28} strokeOpacity={0.12} />
        <circle cx={70} cy={65} r={55} strokeOpacity={0.45} strokeWidth={1.5} strokeDasharray="4 3" />
        <path d="M70 65H125" strokeOpacity={0.4} />
      </g>
      <path d="M70 7v6M70 117v6M12 65h6M122 65h6" className="tw:stroke-ink-faint" />
      <circle cx={70} cy={65} r={4} fill="currentColor" fillOpacity={0.85} />
      <g textAnchor="middle" fill="currentColor">
        <text x={70} y={6} fontSize={7} className="tw:fill-ink-faint">
          N
        </text>
        <text x={98} y={61} fontSize={9} fontWeight={500}>
          {distance}
        </text>
        {days && (
          <text x={70} y={127.5} fontSize={7.5} className="tw:fill-ink-faint">
            {days}
          </text>
        )}
      </g>
    </svg>
  );
}
