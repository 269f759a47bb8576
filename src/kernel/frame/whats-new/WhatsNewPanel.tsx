import { useQuery } from "@tanstack/react-query";
import { Maximize2, Minimize2 } from "lucide-react";
import { useDeferredValue, useState } from "react";
import { useTranslation } from "react-i18next";
import { readTexts } from "@/i18n/source-texts";
import { useFormat } from "../../format/useFormat";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { EarlyAccessConfirmation } from "./EarlyAccessConfirmation";
import { groupReleases, listWhatsNewReleases, type Release, type ReleaseOptions, type WhatsNewEntry } from "./releases";
import { WhatsNewReleaseCard } from "./WhatsNewReleaseCard";

interface WhatsNewPanelProps {
  isOpen: boolean;
  onClose: () => void;
  options: ReleaseOptions;
  highlightedIds: Set<string>;
  earlyAccessConfirmationEmail?: string;
}

export function WhatsNewPanel({ isOpen, onClose, options, highlightedIds, earlyAccessConfirmationEmail }: WhatsNewPanelProps) {
  const { t, i18n } = useTranslation("whatsNew");
  const releases = useQuery({
    queryKey: ["whats-new", i18n.language, options],
    staleTime: Infinity,
    queryFn: async () => listWhatsNewReleases(await readTexts<Record<string, WhatsNewEntry>>(i18n.language, "release-notes"), i18n.language, options),
  });
  const [expanded, setExpanded] = useState(false);
  const [isCodeSent, setIsCodeSent] = useState(false);
  const sizeLabel = t(expanded ? "collapse" : "expand");
  const SizeIcon = expanded ? Minimize2 : Maximize2;

  return (
    <BaseModal
      destroyOnClose
      size={expanded ? "xl" : "sm"}
      isOpen={isOpen}
      onClose={onClose}
      title={t("title")}
      headerActions={<Button variant="transparent" size="icon-compact" className="tw:-mt-0.5" aria-label={sizeLabel} title={sizeLabel} aria-pressed={expanded} onClick={() => setExpanded(!expanded)} startIcon={<SizeIcon size={15} />} />}
    >
      <div className="tw:grid tw:grid-cols-1 tw:gap-5">
        {earlyAccessConfirmationEmail && <EarlyAccessConfirmation email={earlyAccessConfirmationEmail} isCodeSent={isCodeSent} onCodeSent={() => setIsCodeSent(true)} />}
<LoadState of={releases}>{(all) => <ReleaseList releases={all} highlightedIds={highlightedIds} expanded={expanded} onFollowLink={onClose} />}</LoadState>
      </div>
    </BaseModal>
  );
}

interface ReleaseListProps {
  releases: Release[];
  highlightedIds: Set<string>;
  expanded: boolean;
  onFollowLink: () => void;
}

function ReleaseList({ releases, highlightedIds, expanded, onFollowLink }: ReleaseListProps) {
  const { t } = useTranslation("whatsNew");
  const format = useFormat();
  // The panel opens with its first screenful; the years before follow.
  const shown = useDeferredValue(releases, releases.slice(0, 12));
  if (!releases.length) return <EmptyState iconName="sparkle" title={t("noReleases")} />;
  return groupReleases(shown).map(({ month, releases: ofMonth }) => (
    <section key={month} className="tw:-mx-3 tw:px-3 tw:[contain-intrinsic-size:auto_600px] tw:[content-visibility:auto]">
      <h3 className="tw:flex tw:items-center tw:gap-3 tw:text-2xs tw:font-semibold tw:tracking-wider tw:text-ink-faint tw:uppercase tw:after:h-px tw:after:grow tw:after:bg-line">
        {month ? format.day(`${month}-01`, { month: "long", year: "numeric" }) : t("common:comingSoon")}
      </h3>
      <div className={expanded ? "tw:grid tw:gap-x-12 tw:md:grid-cols-2" : "tw:divide-y tw:divide-line"}>
        {ofMonth.map((release) => (
          <WhatsNewReleaseCard key={release.id} release={release} isUnread={highlightedIds.has(release.id)} onFollowLink={onFollowLink} />
        ))}
      </div>
    </section>
  ));
}
