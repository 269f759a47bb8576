/*
 * Shows one vendor that a search has found, with its name, its notes and the ways to reach it.
 * Each web address goes through `toWebAddress` before it can become a link, and an entry that
 * comes back without an address is passed over at rendering. The card keeps no state: contacting
 * is left to the caller's handler, and without one there is no button.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { callTo } from "@/kit/phone/call-to";
import { NotedCell } from "@/kit/table/NotedCell";
import { toWebAddress } from "@/kit/values/web-address";
import type { VendorOption } from "../research-results";

interface VendorOptionCardProps {
  vendor: VendorOption;
  /** Left out where they are being written to already. */
  onContact?: () => void;
}

export function VendorOptionCard({ vendor, onContact }: VendorOptionCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production.find" });
  const { name, headline, address, websiteUrl, contactPhone, evidenceSnippets } = vendor;
  // The vendor's own site comes first, then one entry for each evidence snippet: a site and two
  // snippets make three entries, of which those with an address are shown.
  const links = [
    { label: t("website"), address: toWebAddress(websiteUrl) },
    ...evidenceSnippets.map(({ title, sourceUrl }) => ({ label: title, address: toWebAddress(sourceUrl) })),
  ];
  return (
    <SurfaceCard className="tw:flex tw:flex-col tw:gap-2 tw:md:p-4">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
        <NotedCell isStacked notes={[headline, address]}>
          <h3 className="tw:text-base tw:font-semibold">{name}</h3>
        </NotedCell>
        {onContact && (
          <Button size="sm" variant="tertiary" aria-label={t("contactNamed", { name })} onClick={onContact}>
            {t("contact")}
          </Button>
        )}
      </div>
      <p className="tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1 tw:text-sm">
        {contactPhone && <a href={callTo(contactPhone)}>{contactPhone}</a>}
        {links.map(
          (link) =>
            link.address && (
              <a key={link.label} href={link.address} target="_blank" rel="noopener noreferrer">
                {link.label}
              </a>
            ),
        )}
      </p>
    </SurfaceCard>
  );
}
