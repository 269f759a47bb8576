/*
 * Two cards with ready-made code for showing an event elsewhere, one for its line-up and one for
 * its traders. Each takes the data of a share query and renders nothing without a snippet, so
 * loading, failure and having nothing to offer look the same on the page.
 */
import { useTranslation } from "react-i18next";
import { Snippet } from "@/kit/actions/Snippet";
import { Card } from "@/kit/layout/Card";
import { useTraderDirectoryShare } from "@/site/trader-directory";
import { labelled } from "@/kit/values/labelled";
import { useEventLineupShare } from "../../event-lineup";

/**
 * These names serve as snippet keys and as translation keys, and their order is the order on the
 * card.
 */
const LINEUP_KINDS = ["timetable", "lineup", "map"] as const;

/** The codes that show an event's line-up on other websites. */
export function LineupEmbedCard({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventEmbeds");
  const share = useEventLineupShare(eventId).data;
  // Kinds with empty text drop out: with code for the timetable and map but none for the line-up,
  // two snippets appear.
  const kinds = LINEUP_KINDS.filter((kind) => share?.snippets[kind]);
  if (!share || !kinds.length) return null;
  // Code for a line-up that isn't live can still be copied; the subtitle tells the difference.
  return (
    <Card
      title={t("lineup.title")}
      subtitle={share.isLive ? t("lineup.body") : t("lineup.notLive")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      {kinds.map((kind) => (
        <div key={kind}>
          <p className="tw:mb-1.5 tw:font-medium">{t(`lineup.${kind}`)}</p>
          <Snippet
            text={share.snippets[kind]}
            ariaLabel={labelled(t("zeroConfig.copySnippet"), t(`lineup.${kind}`))}
            tooltipText={t("zeroConfig.copySnippet")}
          />
        </div>
      ))}
    </Card>
  );
}

/** The code that shows an event's traders on other websites. */
export function TraderDirectoryEmbedCard({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventTraders");
  const share = useTraderDirectoryShare(eventId).data;
  if (!share?.snippet) return null;
  // The number of listed traders is passed to the live text only.
  return (
    <Card
      title={t("embed.title")}
      subtitle={share.isLive ? t("embed.body", { count: share.listed }) : t("embed.notLive")}
    >
      <Snippet
        text={share.snippet}
        tooltipText={t("directory.share.copy")}
        copiedTooltipText={t("directory.share.copied")}
      />
    </Card>
  );
}
