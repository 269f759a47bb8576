import { useTranslation } from "react-i18next";
import { Badge } from "@/kit/badges/Badge";
import { PortalTooltip } from "@/kit/popups/PortalTooltip";
import { readWebAddress } from "@/kit/values/web-address";
import type { Screening, SocialLink } from "./application";

const TONES = { approve: "success", review: "pending", decline: "danger" } as const;

function markOf({ status, suggestion }: Screening) {
  if (status === "ready" && suggestion) return { key: `badge.${suggestion}`, tone: TONES[suggestion] };
  if (status === "queued") return { key: "reading", tone: "orin" as const };
  return status === "failed" ? { key: "failedShort", tone: "silver" as const } : undefined;
}

export function ScreeningBadge({ screening, showsReasons }: { screening: Screening | null; showsReasons?: boolean }) {
  const { t } = useTranslation("promoterApplications", { keyPrefix: "orin" });
  const mark = screening && markOf(screening);
  if (!mark) return null;
  const badge = <Badge size="small" iconName="star" iconSize={12} wrapText variant={mark.tone} text={t(mark.key)} />;
  if (!showsReasons || !screening.reasons.length) return badge;
  const reasons = (
    <div className="tw:max-w-[280px] tw:text-left">
      <Bullets items={screening.reasons} />
      <p className="tw:mt-1.5 tw:mb-0">{t("basedOnAnswers")}</p>
    </div>
  );
  return <PortalTooltip content={reasons}>{badge}</PortalTooltip>;
}

export const Bullets = ({ items }: { items: string[] }) => (
  <ul className="tw:list-disc tw:pl-5">
    {items.map((item, place) => (
      <li key={place}>{item}</li>
    ))}
  </ul>
);

/** Applicants type these addresses themselves, so only web addresses become links. */
export function SocialLinks({ links, layout = "inline" }: { links: SocialLink[]; layout?: "inline" | "list" }) {
  const { t } = useTranslation("promoterApplications");
  if (!links.length) return t("table.none");
  const isList = layout === "list";
  return (
    <ul className={`tw:flex ${isList ? "tw:flex-col" : "tw:flex-wrap tw:gap-x-2"}`}>
      {links.map(({ network, url, label }, place) => {
        const address = readWebAddress(url);
        const name = t(`networks.${network}`);
        const shown = isList ? label || url : name;
        return (
          <li key={place} title={isList || address ? undefined : label}>
            {isList && <span className="tw:text-ink-soft">{name} </span>}
            {address ? (
              <a
                href={address}
                target="_blank"
                rel="noopener noreferrer"
                className="tw:link"
                onClick={(click) => click.stopPropagation()}
              >
                {shown}
              </a>
            ) : (
              shown
            )}
          </li>
        );
      })}
    </ul>
  );
}

export function UpdatedBadge() {
  const { t } = useTranslation("promoterApplications");
  return <Badge size="small" variant="pending" text={t("request.updatedBadge")} />;
}
