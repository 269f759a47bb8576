/*
 * Draws the card for one kind of section, either texts or questions, with its list, its editor and
 * the removed sections that can be restored. The rows come from page.sections, whereas loading,
 * failure and the languages come from the content query. Each change goes through the shared page
 * object, whose isWriting flag disables the controls that write until it is done. Opening the
 * editor is local state and starts no write.
 */
import { useQuery, type UseQueryResult } from "@tanstack/react-query";
import { ArrowDown, ArrowUp, Pencil, Trash2, type LucideIcon } from "lucide-react";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { Toggle } from "@/kit/inputs/Toggle";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { venuePageDetailWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { languageName } from "./language-name";
import type { PageChange, VenuePageMutations } from "./useVenuePageMutations";
import { moved, removedSectionsQuery, sectionsOfKind, TEXTS_OF } from "./venue-page";
import type { SectionKind, VenuePage, VenuePageSection } from "./venue-page";
import { SectionConflict, VenueSectionEditor } from "./VenueSectionEditor";

const { anchors } = venuePageDetailWalkthrough;

interface Props {
  venueId: string;
  kind: SectionKind;
  content: UseQueryResult<VenuePage>;
  page: VenuePageMutations;
}

/** The sections of one kind, with their editor. */
export function VenueSectionGroup({ venueId, kind, content, page }: Props) {
  const { t } = useTranslation("venuePages", { keyPrefix: TEXTS_OF[kind] });
  // Undefined means closed, an empty object means a new section, and an object with a section
  // means editing that one. The section is the one from the moment of the click, which the editor
  // needs as its base for noticing later changes.
  const [editing, setEditing] = useState<{ section?: VenuePageSection }>();
  const sections = sectionsOfKind(page.sections, kind);
  const languages = content.data?.languages ?? [];
  // Used in the card's corner and again in the empty state. It waits for the content because the
  // editor takes its languages from there.
  const addButton = (label: string) => (
    <Button
      variant="tertiary"
      startIcon={<Icon name="plus" />}
      disabled={page.isWriting || !content.data}
      onClick={() => setEditing({})}
    >
      {label}
    </Button>
  );

  // Emptiness is judged by this kind alone, so a page that has questions but no texts still shows
  // the empty state in the text card. The removed sections stand outside LoadState and can
  // therefore be restored even when no section is left.
  return (
    <Card
      icon={kind === "text" ? "notes" : "question"}
      title={t("title")}
      subtitle={t("intro")}
      rightAction={addButton(t("add"))}
      data-walkthrough={anchors[TEXTS_OF[kind]]}
    >
      <LoadState
        of={content}
        failedTitle={t("loadFailed")}
        isEmpty={() => sections.length === 0}
        empty={
          <EmptyState
            title={t("empty.title")}
            description={t("empty.message")}
            actions={addButton(t("empty.action"))}
          />
        }
      >
        {() => (
          <VenueSectionCards
            {...{ kind, sections, page }}
            isMultilingual={languages.length > 1}
            onEdit={(section) => setEditing({ section })}
          />
        )}
      </LoadState>
      <RemovedSections venueId={venueId} kind={kind} page={page} />
      {editing && (
        <VenueSectionEditor
          {...{ kind, languages, page }}
          opened={editing.section}
          onClose={() => setEditing(undefined)}
        />
      )}
    </Card>
  );
}

interface CardsProps extends Pick<Props, "kind" | "page"> {
  sections: VenuePageSection[];
  isMultilingual: boolean;
  onEdit: (section: VenuePageSection) => void;
}

function VenueSectionCards({ kind, sections, isMultilingual, page, onEdit }: CardsProps) {
  const { t } = useTranslation("venuePages", { keyPrefix: TEXTS_OF[kind] });
  const { locale } = useFormat();

  /** The pressed control is disabled during the write, which would leave the keyboard nowhere. */
  async function change(wanted: PageChange) {
    // Has to be read before the write starts, since disabling the button makes it lose focus.
    const pressed = document.activeElement;
    await page.start(wanted);
    // Waits for the next task so that the controls can be enabled again first; focusing a disabled
    // button does nothing. Focus is given back only if it has fallen to the body, so a user who
    // has moved on to another element meanwhile isn't pulled back.
    setTimeout(() => document.activeElement === document.body && pressed instanceof HTMLElement && pressed.focus());
  }
  // The order is worked out among the sections of this kind, the same list the index checks below
  // refer to. A step of -1 goes towards the top.
  const move = (section: VenuePageSection, step: -1 | 1) =>
    change({ action: "move", section, order: moved(sections, section, step) });

  // Builds the icon buttons of a card. They have no visible text, so the label serves as both
  // accessible name and tooltip. Edit and remove carry no data-confirms, because an undefined
  // attribute isn't rendered.
  const action = (Drawing: LucideIcon, label: string, onClick: () => unknown, isOffered = true) => (
    <Button
      variant="transparent"
      size="icon"
      aria-label={label}
      title={label}
      startIcon={<Drawing size={16} />}
      disabled={page.isWriting || !isOffered}
      data-confirms={Drawing === ArrowUp || Drawing === ArrowDown || undefined}
      onClick={onClick}
    />
  );

  // With three cards the first can't go up and the third can't go down; a single card can do
  // neither. Moving and publishing run through change to keep the focus, while remove calls
  // page.start directly. The conflict notice appears on the one card whose id matches and, as it
  // gets no newer text, offers a reload.
  return (
    <ul aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-2">
      {sections.map((section, index) => (
        <li
          key={section.id}
          aria-label={section.heading.trim() || t("untitled")}
          className="tw:flex tw:flex-col tw:gap-2 tw:rounded-control tw:border tw:border-line tw:p-3"
        >
          <div className="tw:wrap-anywhere">
            <h3 className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:text-base tw:font-semibold">
              {section.heading.trim() || t("untitled")}
              {isMultilingual && (
                <Badge size="small" variant="silver" text={languageName(section.sourceLanguage, locale)} />
              )}
            </h3>
            <p className="tw:line-clamp-2 tw:text-ink-soft">{section.body}</p>
          </div>
          <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-2">
            <div data-walkthrough={index === 0 ? anchors.publish : undefined}>
              <Toggle
                aria-label={t("published")}
                checked={section.isPublished}
                onText={t("published")}
                offText={t("draft")}
                disabled={page.isWriting}
                data-confirms
                onChange={(_, isPublished) => change({ action: "publish", section, isPublished })}
              />
            </div>
            <div className="tw:flex">
              {action(ArrowUp, t("moveUp"), () => move(section, -1), index > 0)}
              {action(ArrowDown, t("moveDown"), () => move(section, 1), index < sections.length - 1)}
              {action(Pencil, t("edit"), () => onEdit(section))}
              {action(Trash2, t("remove.action"), () => page.start({ action: "remove", section }))}
            </div>
          </div>
          {page.conflictedSectionId === section.id && (
            <SectionConflict kind={kind} onReload={page.reloadAfterConflict} />
          )}
        </li>
      ))}
    </ul>
  );
}

/**
 * Takes its texts without a kind prefix, as both kinds share the same wording here.
 */
function RemovedSections({ venueId, kind, page }: Omit<Props, "content">) {
  const { t } = useTranslation("venuePages");
  // While the query is loading or has failed without data, the list counts as empty and the whole
  // block stays hidden. Both cards ask for all removed sections of the venue and each keeps its
  // own kind.
  const removed = sectionsOfKind(useQuery(removedSectionsQuery(venueId)).data ?? [], kind);
  if (removed.length === 0) return null;
  return (
    <section className="tw:mt-4">
      <h3 className="tw:text-sm tw:font-semibold tw:text-ink-soft">{t("removed.title")}</h3>
      <ul className="tw:divide-y tw:divide-line">
        {removed.map((section) => (
          <li key={section.id} className="tw:flex tw:items-center tw:justify-between tw:gap-3 tw:py-2">
            <span className="tw:truncate tw:text-ink-soft">{section.heading.trim() || section.body}</span>
            <Button
              variant="tertiary"
              size="sm"
              className="tw:shrink-0"
              disabled={page.isWriting}
              data-confirms
              onClick={() => page.start({ action: "restore", section })}
            >
              {t("removed.restore")}
            </Button>
          </li>
        ))}
      </ul>
    </section>
  );
}
