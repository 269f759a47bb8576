/*
 * Lets the user tick people from the event's lists and gives them passes of one type in a single
 * request. The candidates come from the server, the types from the pass setup, and the confirm
 * button stays disabled until there is at least one person and a type. If the event has no types
 * yet, one can be added from here without leaving the dialog. A successful write closes it.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { optional, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Select } from "@/kit/select/Select";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";
import { usePassSetup } from "./pass-setup";
import { PassTypeForm } from "./PassTypeForm";

/**
 * The key stands for a person throughout: it is the row's id, what the selection holds, and what
 * is sent to the server.
 */
const Candidate = record({
  key: text,
  /** "crew", "volunteer", "travel_party" or "trader". */
  source: text,
  act: optional(text),
  name: text,
  role: optional(text),
});
type Candidate = Infer<typeof Candidate>;

/** Gives passes to people who stand in the event's lists already. */
export function AddPeopleDialog({ onClose }: { onClose: () => void }) {
  const { t, errorMessage } = usePassesLabels();
  const { eventId, sectionName } = useWorkspace();
  const { typeOptions } = usePassSetup();
  const path = `event/${eventId}/passes`;
  const people = useQuery(listQuery({ path: `${path}/people`, of: Candidate }));
  // May hold keys that have since left the list, so count and send the chosen ones below instead.
  // With three ticked and one gone after a reload, the button says 2 and two keys are sent.
  const [selectedIds, setSelectedIds] = useState<ReadonlySet<string>>(new Set());
  // A colleague may have added one of them meanwhile.
  const chosen = (people.data ?? []).flatMap(({ key }) => (selectedIds.has(key) ? [key] : []));
  const [chosenType, setType] = useState<(typeof typeOptions)[number] | null>(null);
  // What the user picked comes first. Otherwise a single type is taken by itself, while with two
  // or more this stays null and the button disabled. Being worked out on each render rather than
  // stored, it also follows types that load or are added later.
  const type = chosenType ?? (typeOptions.length === 1 ? typeOptions[0]! : null);
  // The form for a new type opens beside this dialog's content, which stays mounted, so the ticks
  // survive it.
  const [isAddingType, setAddingType] = useState(false);
  const add = useWrite({
    // The keys are passed in by the button, but the type is read from the render. The button's
    // disabled state is what guarantees a type here.
    write: (keys: string[], attempt) =>
      apiClient.post(`${path}/people`, { keys, credential_id: toServerId(type?.value) }, attempt),
    refreshes: { path },
    // Counts the keys that were sent, as the chosen ones can shrink once the list is refreshed.
    success: (_, keys) => t("people.added", { count: keys.length }),
    failure: errorMessage,
    onSuccess: onClose,
  });
  // Traders go by the event's own name for its vendors section; the other sources have fixed
  // texts, which may mention the act. The column takes this as its value, so it works with the
  // words shown and not with the raw source.
  const sourceOf = ({ source, act }: Candidate) =>
    source === "trader" ? sectionName("vendors") : t(`people.sources.${source}`, { act });
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("people.title")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("actions.cancel")}
          </Button>
          <Button
            data-confirms
            disabled={!chosen.length || !type}
            isLoading={add.isPending}
            onClick={() => add.start(chosen)}
          >
            {chosen.length ? t("people.confirm", { count: chosen.length }) : t("people.add")}
          </Button>
        </>
      }
    >
      <LoadState
        of={people}
        empty={<EmptyState iconName="tick-circle" title={t("people.noneTitle")} description={t("people.noneBody")} />}
      >
        {(rows) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            {typeOptions.length ? (
              <Select
                className="tw:w-full tw:sm:w-72"
                ariaLabel={t("fields.type")}
                placeholder={t("people.chooseType")}
                options={typeOptions}
                value={type}
                onChange={setType}
              />
            ) : (
              <Callout>
                <p>{t("setup.noTypes")}</p>
                <Button size="sm" variant="tertiary" onClick={() => setAddingType(true)}>
                  {t("setup.addType")}
                </Button>
              </Callout>
            )}
            <DataTable
              aria-label={t("people.title")}
              isSearchable
              data={rows}
              getRowId={({ key }) => key}
              selection={{ selectedIds, onChange: setSelectedIds, labelOf: ({ name }) => name }}
              columns={[
                {
                  key: "name",
                  title: t("columns.person"),
                  sortable: true,
                  width: "minmax(180px, 3fr)",
                  render: ({ name, role }) => <NotedCell notes={role}>{name}</NotedCell>,
                },
                {
                  key: "source",
                  title: t("people.from"),
                  sortable: true,
                  width: "minmax(140px, 2fr)",
                  value: sourceOf,
                },
              ]}
            />
          </div>
        )}
      </LoadState>
      {isAddingType && <PassTypeForm onClose={() => setAddingType(false)} />}
    </BaseModal>
  );
}
