/*
 * Lists the crew of an event with their role, contact and stay, and opens CrewForm to add or edit
 * a member. ListSection runs the list, and this component hands it the texts, the columns, the
 * fields to search and the subject under which a member's notes are kept. The places are loaded
 * beside the crew because a member holds only the id of theirs.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { ContactCell } from "@/kit/table/ContactCell";
import { NotedCell } from "@/kit/table/NotedCell";
import { crew, type CrewMember } from "@/people/crew";
import { accommodations } from "@/travel/accommodations";
import { ListSection } from "../ListSection";
import { useCollection } from "../useCollection";
import { CrewForm } from "./CrewForm";

export function CrewSection() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "crew" });
  const format = useFormat();
  const places = useCollection(accommodations).rows;

  // With a place and both dates, the cell shows the place and has the dates as its note. Without a
  // place the dates move up to be the text, and with neither there is a dash. One date alone
  // counts as no dates, and an id that is not among the loaded places counts as no place.
  function stay({ accommodationId, checkInDate, checkOutDate }: CrewMember) {
    const place = places.find(({ id }) => id === accommodationId);
    const dates = checkInDate && checkOutDate ? format.dayRange(checkInDate, checkOutDate) : null;
    return place || dates ? <NotedCell notes={place && dates}>{place?.name ?? dates}</NotedCell> : "—";
  }

  // The search covers name, role, email and phone, so typing the name of a hotel does not find its
  // guests.
  return (
    <ListSection
      of={crew}
      title={t("title")}
      subtitle={t("subtitle")}
      empty={{ iconName: "users", title: t("emptyTitle"), hint: t("emptyBody") }}
      add={t("add")}
      form={(member, { onClose }) => <CrewForm member={member} onClose={onClose} />}
      notesOf={({ id, name }) => ({ subject: { type: "crew", crewId: id }, name })}
      removal={({ name }) => ({
        title: t("removeTitle"),
        message: t("removeMessage", { name }),
        label: t("remove"),
        notice: t("removed"),
      })}
      searched={({ name, role, email, phone }) => [name, role, email, phone]}
      noMatches={t("noMatches")}
      columns={[
        {
          key: "name",
          title: t("name"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          render: ({ name, transportNotes }) => (
            <NotedCell notes={transportNotes}>
              <span className="tw:font-medium tw:text-ink">{name}</span>
            </NotedCell>
          ),
        },
        { key: "role", title: t("role"), sortable: true, isMobileSummary: true, width: "minmax(150px, 2fr)" },
        {
          key: "email",
          title: t("contact"),
          width: "minmax(200px, 3fr)",
          render: ({ email, phone }) => <ContactCell email={email} phone={phone} />,
        },
        { key: "stay", title: t("stay"), width: "minmax(170px, 2fr)", render: stay },
      ]}
    />
  );
}
