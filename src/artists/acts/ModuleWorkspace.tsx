/*
 * Shows one module of the work for a booking: its status, a summary, and the tasks, items,
 * documents, notes and activity that belong to it. A single subject and module pair is built from
 * the props and handed to the parts, so they all narrow down to the same act and module. Items,
 * tasks and documents are also read here, because the summary needs them together. Changing the
 * status writes straight to the artists collection, without a form.
 */
import { useTranslation } from "react-i18next";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { ItemsAbout } from "@/workspace/ItemsAbout";
import { moduleItems } from "@/workspace/module-items";
import type { EmModule } from "@/workspace/modules";
import { NotesAbout } from "@/workspace/NotesAbout";
import { isAbout, isSameSubject, type Subject } from "@/workspace/subject";
import { useTaskSuggestions } from "@/workspace/task-suggestions";
import { TasksAbout } from "@/workspace/TasksAbout";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { artists, MODULE_STATUSES, type ArtistBooking } from "../artists";
import { ModuleDocumentsList } from "../documents/ModuleDocumentsList";
import { useDocuments } from "../useDocuments";
import { ArtistActivityLog } from "./ArtistActivityLog";
import { REQUIREMENT_LISTS } from "./requirement-lists";
import { ArtistModuleSummary } from "./summaries";

/** These have nothing to tick off. */
const WITHOUT_ITEMS: EmModule[] = ["finance", "travelAndAccommodation", "other"];

/** One part of the work for an artist: how far it is, and everything that belongs to it. */
export function ModuleWorkspace({ artist, module }: { artist: ArtistBooking; module: EmModule }) {
  const { permissions } = useWorkspace();
  // Subjects carry the id as a number while the booking has it as text. It must be converted
  // before anything is compared with a subject.
  const subject: Subject = { type: "artist", artistId: Number(artist.id) };
  const about = { subject, module };
  // Undefined for a module without a requirement list. ItemsAbout then gets no list of what was
  // asked.
  const list = REQUIREMENT_LISTS.find(({ kind }) => kind === module);
  const { tasks } = useTaskSuggestions();
  const items = useCollection(moduleItems);
  const documents = useDocuments();
  // Narrowed by act but not by module, so the summary receives the act's documents from all
  // modules. Archived ones are left out, which also means that an item whose source document is
  // archived shows no source name.
  const papers = documents.rows.filter((document) => !document.archived && isSameSubject(document.subject, subject));
  // The items never count as empty, so the summary appears even with none of them. The activity
  // log is keyed by module, so switching modules mounts a new one and no state carries over from
  // the last.
  return (
    <>
      {permissions.canEditArtists && <ModuleStatus artist={artist} module={module} />}
      <LoadState of={items} isEmpty={() => false}>
        {(rows) => (
          <ArtistModuleSummary
            artist={artist}
            module={module}
            tasks={tasks.filter(isAbout(about))}
            items={rows.filter(isAbout(about))}
            documents={papers}
          />
        )}
      </LoadState>
      <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-[3fr_2fr]">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <TasksAbout {...about} />
          {!WITHOUT_ITEMS.includes(module) && (
            <ItemsAbout
              {...about}
              asked={list && artist[list.field]}
              sourceOf={({ sourceDocumentId }) => papers.find(({ id }) => id === sourceDocumentId)?.name}
            />
          )}
          <SurfaceCard>
            <ModuleDocumentsList artist={artist} module={module} />
          </SurfaceCard>
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <NotesAbout {...about} />
          <ArtistActivityLog key={module} artist={artist} module={module} />
        </div>
      </div>
    </>
  );
}

/**
 * Lets an editor set how far this module is. A stored status that matches none of the options
 * leaves the selection undefined.
 */
function ModuleStatus({ artist, module }: { artist: ArtistBooking; module: EmModule }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.status" });
  const { change } = useCollection(artists);
  const options = MODULE_STATUSES.map((value) => ({ value, label: t("is", { status: t(value) }) }));
  // The statuses of all modules sit in one object, and the change replaces that object. The
  // present ones must be spread in first, or setting one module would drop the others. An emptied
  // selection is ignored.
  const { moduleStatus } = artist;
  return (
    <Select
      size="sm"
      className="tw:w-52"
      ariaLabel={t("label")}
      options={options}
      value={options.find(({ value }) => value === moduleStatus[module])}
      onChange={(option) =>
        option && void change(artist, { moduleStatus: { ...moduleStatus, [module]: option.value } })
      }
    />
  );
}
