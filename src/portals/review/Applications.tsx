import { useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { keepAnswer } from "@/kernel/cache/patch";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { OrganiserContact } from "../page/OrganiserContact";
import { PublicHeader } from "../PublicFrame";
import { ApplicationCard } from "./ApplicationCard";
import { readOn, reviewLinkQuery, type ReviewPage } from "./review-link";

/** The applications that still take scores, a slice at a time. */
export function Applications({ token, page }: { token: string; page: ReviewPage }) {
  const { t } = useTranslation("eventApplications", { keyPrefix: "reviewPage" });
  const format = useFormat();
  const [view, setView] = useState<"todo" | "all">("todo");
  // Used to find a card by its place once the list is drawn anew. If the second of four is scored,
  // the third moves up to index 1 and gets the focus. After the last one there is no card at that
  // index, and nothing is focused. The timeout gives React time to take the scored card out first.
  const list = useRef<HTMLOListElement>(null);
  const { organiser, event, reviewer, guide, counts, expiresAt, applications } = page;

  const unscored = applications.filter(({ mine }) => !mine);
  // The server's counts cover more than the slices loaded so far, so they come first. With 40 open
  // and 12 scored, the switch says 28 to do even if only 4 unscored ones are loaded. Without
  // counts, the loaded applications are counted: 10 with 4 unscored make 6 scored.
  const scored = counts?.scored ?? applications.length - unscored.length;
  const total = counts?.open ?? applications.length;
  const shown = view === "todo" ? unscored : applications;
  // Takes the present page and puts the longer one in its place in the cache. It has to hold the
  // earlier applications too, as nothing is joined together here.
  const showMore = useWrite({
    write: () => readOn(token, page),
    onSuccess: (longer) => keepAnswer(reviewLinkQuery(token).queryKey, { state: "active", page: longer }),
    failure: t("loadError"),
  });

  /** The next one takes a scored one's place, and the focus that went with it. */
  const goOnAt = (place: number) =>
    setTimeout(() => list.current?.querySelectorAll<HTMLElement>("article")[place]?.focus());

  // Without an expiry the second entry is empty, and the filter below drops it together with its
  // dot.
  const progress = [
    t("progress", { scored: format.number(scored), total: format.number(total) }),
    expiresAt && t("expires", { date: format.day(expiresAt) }),
  ];
  // The empty notice waits until nothing is left to load. If all loaded ones are scored but
  // nextAfter is set, the list is empty and the button for more stays, as unscored ones may still
  // come. The total then tells "all done" from "there were none". In the "all" view a scored card
  // keeps its place, so the focus isn't moved.
  return (
    <>
      <PublicHeader
        organiser={organiser}
        title={t("title")}
        facts={[event.name, format.venueDay(event.startsAt, { fallback: "" })]}
      >
        <p>{reviewer.firstName ? t("greeting", { name: reviewer.firstName }) : t("greetingNoName")}</p>
        {guide && (
          <Callout>
            <p className="tw:whitespace-pre-line">{guide}</p>
          </Callout>
        )}
        {total > 0 && <p>{t("scale")}</p>}
        <p className="tw:text-sm tw:text-ink-soft">{progress.filter(Boolean).join(" · ")}</p>
      </PublicHeader>
      {total > 0 && (
        <SegmentedSwitch
          ariaLabel={t("showLabel")}
          isFullWidth
          value={view}
          onChange={setView}
          options={[
            { value: "todo", label: t("todo", { count: total - scored }) },
            { value: "all", label: t("all", { count: total }) },
          ]}
        />
      )}
      {!shown.length && !page.nextAfter ? (
        <EmptyState
          iconName="tick-circle"
          titleAs="h2"
          title={t(total ? "doneTitle" : "noneTitle")}
          description={t(total ? "doneBody" : "noneBody")}
        />
      ) : (
        <ol ref={list} className="tw:flex tw:flex-col tw:gap-4">
          {shown.map((application, place) => (
            <li key={application.id}>
              <ApplicationCard
                token={token}
                application={application}
                onScored={() => view === "todo" && goOnAt(place)}
              />
            </li>
          ))}
        </ol>
      )}
      {page.nextAfter && (
        <Button
          variant="tertiary"
          className="tw:self-center"
          isLoading={showMore.isPending}
          onClick={() => showMore.start()}
        >
          {t("showMore")}
        </Button>
      )}
      <footer className="tw:mt-auto">
        <OrganiserContact organiser={organiser} />
      </footer>
    </>
  );
}
