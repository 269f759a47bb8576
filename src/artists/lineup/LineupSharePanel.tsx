/*
 * Shows the address of the public page, the embed codes and, on request, the history of
 * publications. The address and codes come ready in `share`, and whatever it lacks is left out of
 * the card. The history has a query of its own that waits until somebody asks for it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Snippet } from "@/kit/actions/Snippet";
import { Card } from "@/kit/layout/Card";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { toSafeAddress } from "@/kit/values/web-address";
import type { LineupShare } from "@/websites/event-lineup";
import { labelled } from "@/kit/values/labelled";
import { publicationsQuery, type LineupPublication } from "./lineup";

/**
 * Sets the order of the cards. Each kind is also a key of `share.snippets` and part of two
 * translation keys, the title and the one ending in `Body`, so a new kind needs all three.
 */
const KINDS = ["timetable", "lineup", "map"] as const;

/** Where people find the public line-up, and the code that shows it on other websites. */
export function LineupSharePanel({ eventId, share }: { eventId: string; share: LineupShare }) {
  const { t } = useTranslation("eventLineup");
  const managesEvent = useMay("event.manage");
  // The result is checked before use: without a usable address the paragraph is left out, so there
  // is no link that leads nowhere. The code cards don't depend on it.
  const page = toSafeAddress(share.eventPageUrl);
  // Kinds without a code are dropped here, so no card offers an empty text to copy. If none is
  // left, the whole grid goes.
  const kinds = KINDS.filter((kind) => share.snippets[kind]);
  return (
    <Card
      icon="link"
      title={t("share.title")}
      subtitle={t("share.subtitle")}
      data-walkthrough="em-lu-share"
      contentClassName="tw:flex tw:flex-col tw:items-stretch tw:gap-4"
    >
      {!share.isLive && <Callout>{t("share.notLive")}</Callout>}
      {page && (
        <p className="tw:wrap-anywhere">
          {t("share.eventPage")}{" "}
          <a href={`${page}#lineup`} target="_blank" rel="noopener noreferrer">
            {page}
          </a>
        </p>
      )}
      {kinds.length > 0 && (
        <div className="tw:grid tw:gap-4 tw:lg:grid-cols-2">
          {kinds.map((kind) => (
            <EmbedSnippetCard
              key={kind}
              title={t(`share.${kind}`)}
              body={t(`share.${kind}Body`)}
              code={share.snippets[kind]}
            />
          ))}
        </div>
      )}
      {managesEvent && (
        <Link to={`/event/${eventId}/site`} className="tw:link tw:self-start">
          {t("share.websiteBuilder")}
        </Link>
      )}
      <LineupPublishHistory eventId={eventId} />
    </Card>
  );
}

/**
 * The copy label includes the title, because several cards stand side by side and their buttons
 * would otherwise sound alike to a screen reader.
 */
function EmbedSnippetCard({ title, body, code }: { title: string; body: string; code: string }) {
  const { t } = useTranslation("eventLineup");
  return (
    <Part title={title} className="tw:min-w-0">
      <p className="tw:text-sm tw:text-ink-soft">{body}</p>
      <Snippet
        text={code}
        ariaLabel={labelled(t("share.copy"), title)}
        tooltipText={t("share.copy")}
        copiedTooltipText={t("share.copied")}
      />
    </Part>
  );
}

function LineupPublishHistory({ eventId }: { eventId: string }) {
  const { t } = useTranslation("eventLineup");
  const [isShown, setShown] = useState(false);
  // `enabled` holds the request back until the button is pressed. The hook still has to run before
  // the early return below, since React needs the same hooks in the same order on each render.
  const history = useQuery({ ...publicationsQuery(eventId), enabled: isShown });
  if (!isShown)
    return (
      <Button size="sm" variant="ghost" fitContent onClick={() => setShown(true)}>
        {t("history.show")}
      </Button>
    );
  return (
    <Part title={t("history.title")}>
      <LoadState of={history} empty={<p>{t("history.empty")}</p>}>
        {(publications) => (
          <ol className="tw:flex tw:flex-col tw:gap-2 tw:text-sm">
            {publications.map((publication) => (
              <li key={publication.id}>
                <PublicationLine publication={publication} />
              </li>
            ))}
          </ol>
        )}
      </LoadState>
    </Part>
  );
}

function PublicationLine({ publication }: { publication: LineupPublication }) {
  const { t } = useTranslation("eventLineup");
  const format = useFormat();
  const { action, publishedAt, publishedBy, performerCount, setCount, counts, source } = publication;
  // Kinds with a count of 0 are skipped, and a kind without a translation becomes an empty string
  // that is filtered out below. Counts of 2, 0 and 1 with known kinds give two phrases. If no
  // phrase is left, the line says that nothing changed.
  const changes = Object.entries(counts).flatMap(([kind, count]) =>
    count ? [t(`history.changes.${kind}`, { count, defaultValue: "" })] : [],
  );
  const line = t(action === "withdrawn" ? "history.withdrawn" : "history.published", {
    when: format.moment(publishedAt),
    who: publishedBy || t("status.someone"),
    acts: t("counts.acts", { count: performerCount }),
    sets: t("counts.sets", { count: setCount }),
    changes: format.and(changes.filter(Boolean)) || t("history.changes.none"),
  });
  // The source note is false for other publications and is filtered out before joining, so no
  // stray space or word ends the line.
  return [line, source === "orin" && t("history.viaOrin")].filter(Boolean).join(" ");
}
