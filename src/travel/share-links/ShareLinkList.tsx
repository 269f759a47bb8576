/*
 * Shows shared links as rows, each with its label, its expiry or that it has stopped, and its
 * number of views. It holds no state: the caller supplies the links, formats dates and does the
 * revoking.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import type { ShareLink } from "./share-links";

interface ShareLinkListProps {
  links: ShareLink[];
  canManage: boolean;
  /**
   * One flag for the whole list: while it is set, the button on every row is disabled, not just
   * that of the link being turned off.
   */
  isRevoking: boolean;
  /**
   * Offered only for a link that still works, and only to somebody who may manage them.
   */
  onRevoke: (link: ShareLink) => void;
  formatDate: (date: string) => string;
}

/** The links that were shared, also those that no longer work. */
export function ShareLinkList({ links, canManage, isRevoking, onRevoke, formatDate }: ShareLinkListProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "logistics.links" });
  if (!links.length) return <p className="tw:text-ink-soft">{t("none")}</p>;
  return (
    <RecordList>
      {links.map((link) => (
        <RecordRow
          key={link.id}
          title={link.label || link.driverName || t("everyone")}
          notes={[
            link.isActive ? t("worksUntil", { date: formatDate(link.expiresAt) }) : t("stopped"),
            t("opened", { views: link.viewCount }),
          ]}
        >
          {link.includeContacts && <Badge text={t("withContacts")} />}
          <Badge variant={link.isActive ? "success" : "silver"} text={t(link.isActive ? "on" : "off")} />
          {canManage && link.isActive && (
            <Button size="sm" variant="tertiary" data-confirms disabled={isRevoking} onClick={() => onRevoke(link)}>
              {t("turnOff")}
            </Button>
          )}
        </RecordRow>
      ))}
    </RecordList>
  );
}
