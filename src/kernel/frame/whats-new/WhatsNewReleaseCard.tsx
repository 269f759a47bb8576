import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "../../format/useFormat";
import { Badge, type BadgeVariant } from "@/kit/badges/Badge";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { ImageLightbox } from "@/kit/dialogs/ImageLightbox";
import { posterSources } from "./posters";
import { ReleaseBody } from "./ReleaseBody";
import type { Release } from "./releases";

const TOPIC_ICONS: Record<string, IconName> = {
  tickets: "tickets", payments: "payments", banking: "cash-money", invoices: "receipt", messaging: "messaging", customers: "customer", team: "team", invitations: "invitation", delegations: "shared-node", promotions: "promotions", regions: "geographics", integrations: "link", traffic: "traffic", analytics: "statistics", nft: "nft", permissions: "security", seatmaps: "details", support: "support", design: "edit", "pre-reg": "pre-registration-ico", addons: "basket", "check-in": "check-in", auth: "person",
};

const CATEGORY_VARIANTS = { feature: "success", improvement: "silver", fix: "pending" } satisfies Record<string, BadgeVariant>;

interface ReleaseCardProps {
  release: Release;
  isUnread: boolean;
  /** The user goes to a page of the dashboard. */
  onFollowLink: () => void;
}

export function WhatsNewReleaseCard({ release, isUnread, onFollowLink }: ReleaseCardProps) {
  const { t, i18n } = useTranslation("whatsNew");
  const { title, summary, body, category, icon = "", poster, link, upcoming, availableDate } = release;
  const date = useFormat().day(availableDate, { fallback: "" });
  const isOutside = link?.url.startsWith("http");
  return (
    <article className="tw:flex tw:min-w-0 tw:items-start tw:gap-3 tw:py-4">
      <span className="tw:relative tw:grid tw:size-9 tw:shrink-0 tw:place-items-center tw:rounded-control tw:bg-sunken tw:text-ink-soft">
        {isUnread && <span role="img" aria-label={t("unreadIndicator")} className="tw:absolute tw:-top-1 tw:-left-1 tw:size-2.5 tw:rounded-full tw:bg-accent tw:ring-2 tw:ring-surface" />}
        <Icon name={TOPIC_ICONS[icon] ?? "events"} size={18} />
      </span>
      <div className="tw:grid tw:min-w-0 tw:grow tw:gap-1.5">
        <div>
          <h4 className="tw:font-semibold">{title}</h4>
          <p className="tw:mt-0.5 tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-xs tw:text-ink-faint">
            {upcoming && <Badge variant="orin" size="small" text={t("earlyAccess")} />}
            <time dateTime={availableDate}>{upcoming ? t("plannedForEveryoneFrom", { date }) : date}</time>
          </p>
        </div>
        <p>{summary}</p>
        {body && <ReleaseBody text={body} />}
        {poster && <ImageLightbox sources={posterSources(poster, i18n.language, innerWidth < 768)} title={title} alt={t("posterAlt", { title })} openLabel={t("openPoster", { title })} />}
        <div className="tw:mt-1 tw:flex tw:flex-wrap tw:items-center tw:gap-x-3 tw:gap-y-1">
          {link && (
            <Link to={link.url} {...(isOutside ? { target: "_blank", rel: "noopener noreferrer" } : { onClick: onFollowLink })} className="tw:rounded-tag tw:text-sm tw:font-medium tw:text-accent tw:hover:underline">
              {link.label} →
            </Link>
          )}
          {category && <Badge variant={CATEGORY_VARIANTS[category]} size="small" text={t(`category.${category}`)} />}
        </div>
      </div>
    </article>
  );
}
