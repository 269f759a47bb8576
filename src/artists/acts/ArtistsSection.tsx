/*
 * Lists the bookings of one event as a searchable, filterable and sortable table, with adding,
 * editing and removing handed to ListSection as callbacks. The rows come from the artists
 * collection. What a booking does not hold itself is joined in while rendering: stage times and
 * places from useActs, task counts from the suggested tasks, and programme items for the warning
 * before a removal. Permissions from the workspace decide whether editing is offered and whether
 * the fee column exists. The dialog for several bookings sits beside the table and opens through
 * local state.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useColumn } from "@/kernel/lists/columns";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { sentences } from "@/kit/values/sentences";
import { ListSection } from "@/workspace/ListSection";
import { sectionAddress } from "@/workspace/sections";
import { isAbout } from "@/workspace/subject";
import { useTaskSuggestions } from "@/workspace/task-suggestions";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { artists, type ArtistBooking } from "../artists";
import { UnpublishedLineupNotice } from "../UnpublishedLineupNotice";
import { programmingItems, type ProgrammingItemRecord } from "../programming-items";
import { BookingForm } from "./BookingForm";
import { BulkEntryDialog } from "./BulkEntryDialog";
import { taskCounts } from "./module-facts";
import { usualKind } from "./participant-kinds";
import { TaskCounts } from "./TaskCounts";
import { useActs } from "./useActs";

export function ArtistsSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists" });
  const format = useFormat();
  const column = useColumn<ArtistBooking>();
  const { eventId, participant, permissions, verticals } = useWorkspace();
  const acts = useActs();
  const programme = useCollection(programmingItems);
  const { tasks } = useTaskSuggestions();
  const [isEnteringSeveral, setEnteringSeveral] = useState(false);
  // One permission governs the form, the entry of several bookings and the notice above the table.
  // The fee column depends on a different one, so someone may edit bookings without seeing that
  // column.
  const mayEdit = permissions.canEditArtists;
  const noun = format.inSentence(participant.singular);
  const nouns = format.inSentence(participant.plural);
  const pageOf = ({ id }: ArtistBooking) => `${sectionAddress(eventId, "artists")}/${id}`;
  // The record's id is text while a task's subject carries a number, hence the conversion. The
  // value and the cell of the tasks column both call this, and each call goes through all tasks
  // again.
  const countsOf = ({ id }: ArtistBooking) =>
    taskCounts(tasks.filter(isAbout({ subject: { type: "artist", artistId: Number(id) } })));

  /** What has a title is still to come when its only speaker or act is gone. */
  function staysOf(artistId: string): string | undefined {
    // The length check matters because every() is true for an empty list, so an item without
    // participants would otherwise count as left behind. With participants A and B, removing A
    // leaves the item out. With A alone, or A listed twice, it is included.
    const isLeft = ({ title, status, participants }: ProgrammingItemRecord) =>
      title &&
      status !== "cancelled" &&
      participants.length &&
      participants.every((each) => each.talentBookingId === artistId);
    const titles = programme.rows.filter(isLeft).map(({ title }) => title);
    // Undefined when nothing stays behind, so the removal message then has no second sentence to
    // show.
    return titles.length ? t("itemStays", { count: titles.length, titles: format.and(titles) }) : undefined;
  }

  return (
    <ListSection
      of={artists}
      title={participant.plural}
      subtitle={t("subtitle")}
      empty={{ iconName: "music", title: t("none", { participants: nouns }), hint: t("noneHint") }}
      importNote={t("importNote")}
      importedAs={{ participantKind: usualKind(verticals) }}
      mayEdit={mayEdit}
      add={t("add", { participant: noun })}
      secondaryActions={[
        mayEdit && { label: t("addSeveral"), startIcon: "plus", onClick: () => setEnteringSeveral(true) },
      ]}
      form={(artist, { onClose }) => <BookingForm artist={artist} onClose={onClose} />}
      pageOf={pageOf}
      removal={({ id, name }) => ({
        title: t("removeTitle", { name }),
        message: sentences(t("removeMessage"), staysOf(id)),
        label: t("remove"),
        notice: t("removed", { name }),
      })}
      searched={(artist) => [
        artist.name,
        artist.performanceType,
        artist.primaryContactName,
        artist.primaryContactEmail,
        artist.primaryContactPhone,
        acts.whereOf(artist),
        ...acts.setsOf(artist).map(acts.placeOfSet),
      ]}
      filters={[
        {
          name: "stage",
          label: t("stage"),
          any: t("allStages"),
          options: acts.stages.map(({ id, name }) => ({ value: id, label: name })),
          // A booking can play on several stages, so this gives a list of ids. A set without a
          // stage adds nothing: sets on stage 4, on no stage and on stage 7 give 4 and 7.
          valueOf: (artist) => acts.setsOf(artist).flatMap(({ stageId }) => stageId ?? []),
        },
      ]}
      noMatches={t("noMatches", { participants: nouns })}
      above={mayEdit && <UnpublishedLineupNotice />}
      initialSort={{ key: "date", direction: "asc" }}
      columns={[
        {
          key: "name",
          title: t("name"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          render: (artist) => (
            <NotedCell notes={artist.performanceType}>
              <RowLink to={pageOf(artist)}>{artist.name}</RowLink>
            </NotedCell>
          ),
        },
        {
          key: "date",
          title: t("onStage"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(180px, 2fr)",
          value: acts.dateOf,
          // The cell shows wording from whenOf and placeNotesOf, while sorting uses dateOf above.
          // A change to the text therefore leaves the order alone, and a change to the order has
          // to be made in dateOf.
          render: (artist) => (
            <NotedCell isStacked notes={acts.placeNotesOf(artist)}>
              {acts.whenOf(artist)}
            </NotedCell>
          ),
        },
        column.count("travelPartySize", t("party")),
        ...(permissions.canViewFinance
          ? [
              column.money("performanceFeeAmount", t("fee"), {
                value: feeOf,
                // The amount and its currency come from the same booking, so rows in different
                // currencies are each formatted in their own.
                render: (artist) => format.money(feeOf(artist), artist.performanceFeeCurrency),
              }),
            ]
          : []),
        {
          key: "tasks",
          title: t("tasks"),
          sortable: true,
          width: "minmax(150px, 1.5fr)",
          // Sorting looks at the open tasks alone, although the cell is given all the counts.
          value: (artist) => countsOf(artist).open,
          render: (artist) => <TaskCounts {...countsOf(artist)} />,
        },
      ]}
    >
      {isEnteringSeveral && <BulkEntryDialog onClose={() => setEnteringSeveral(false)} />}
    </ListSection>
  );
}

/**
 * A fee of 0 means none is agreed, so it becomes null and not an amount of zero. Sorting and
 * display share this function and thus work on the same converted figure. It may stand below the
 * component because it is first read during rendering, when the module has finished loading.
 */
const feeOf = ({ performanceFeeAmount, performanceFeeCurrency }: ArtistBooking) =>
  performanceFeeAmount ? decimalToMinor(performanceFeeAmount, performanceFeeCurrency) : null;
