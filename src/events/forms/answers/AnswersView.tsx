/*
 * Lists the answers given to one form, with filters, an export, decisions per row and a side panel
 * for a single answer. Filters and paging live in `usePagedList`, and its rows feed both the table
 * and the panel. The panel follows an open id, backed by a copy of the row that was opened, so it
 * survives the row leaving the filtered list. Actions come from `useSubmissionActions`, are shared
 * by row menu and panel, and report the changed row back to that copy.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpened } from "@/kernel/lists/useOpened";
import { useFormat } from "@/kernel/format/useFormat";
import { usePagedList } from "@/kernel/lists/usePagedList";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { SearchInput } from "@/kit/inputs/SearchInput";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { PersonCell } from "@/kit/table/PersonCell";
import type { CustomerForm } from "../customer-form";
import { hasPlainAnswer, isChoice } from "../questions";
import { formatAnswer } from "./answer-texts";
import { DecisionBadge, RoutingBadge } from "./SubmissionBadges";
import { SubmissionPanel } from "./SubmissionPanel";
import { nameOf, ROUTING_STATES, STATUSES, submissionsQuery, type Submission } from "./submissions";
import { useSubmissionActions } from "./useSubmissionActions";

/**
 * The empty text stands for no filter. The keys are also the ends of the translation keys for the
 * filters' labels, so renaming one means renaming its text.
 */
const FILTERS = { status: "", routing: "", question: "", answer: "" };

interface AnswersViewProps {
  eventId: string;
  form: CustomerForm;
  onGuestTickets: (submission: Submission) => void;
  onInvite: (submission: Submission) => void;
}

export function AnswersView({ eventId, form, onGuestTickets, onInvite }: AnswersViewProps) {
  const { t } = useTranslation("eventForms");
  const format = useFormat();
  const formRef = { eventId, formId: form.id };
  // Asks again every two seconds while the loaded data says that something is pending. Without
  // data, or with nothing pending, the result is `false` and the polling rests.
  const list = usePagedList(submissionsQuery(formRef), {
    filters: FILTERS,
    refetchInterval: ({ pending }) => !!pending && 2000,
  });
  const { filters, setFilters, filterBar } = list;
  const rows = list.data ?? [];
  // A copy with its place, for a decision may take the answer out of a filtered list while it is open.
  const [opened, setOpened] = useState<{ row: Submission; at: number }>();
  const [openId, setOpenId] = useOpened<string>("answer");
  // Sets the copy and the id together: the id says which answer is open, the copy keeps its
  // content and its index for the time when the list no longer holds it.
  function open(row: Submission) {
    setOpened({ row, at: rows.indexOf(row) });
    setOpenId(row.id);
  }
  // Puts the changed row into the copy but keeps its old index. The ids are compared first, since
  // a reply may arrive after the user has stepped on to another answer, which must not be
  // overwritten.
  const actions = useSubmissionActions(formRef, (row) =>
    setOpened((now) => (now?.row.id === row.id ? { ...now, row } : now)),
  );
  const { setStatus, route, exportAnswers } = actions;
  const listed = rows.find(({ id }) => id === openId);
  // The listed row wins, as it is refreshed with the list, and the copy steps in once the row is
  // gone. So whenever `viewed` is set without `listed`, `opened` is set too, which the
  // `opened!.at` below relies on.
  const viewed = openId === undefined ? undefined : (listed ?? opened?.row);
  const questions = form.fields.filter(hasPlainAnswer);
  // Undefined while no question is chosen or when the form has no such question. The answer filter
  // is then left out.
  const asked = questions.find(({ name }) => name === filters.question);

  // Choosing another question also clears the answer, which belonged to the old one: with "diet"
  // and "vegan" set, picking "size" sends an empty answer together with the new question. Clearing
  // a select gives null, which becomes the empty text. A filter value that is not among the
  // options shows as nothing chosen.
  const filter = (name: keyof typeof FILTERS, placeholder: string, options: { value: string; label: string }[]) => (
    <Select
      isClearable
      ariaLabel={t(`answers.filters.${name}`)}
      {...{ placeholder, options }}
      value={options.find(({ value }) => value === filters[name]) ?? null}
      onChange={(option) => setFilters({ ...(name === "question" && { answer: "" }), [name]: option?.value ?? "" })}
    />
  );

  // The first entry needs a form with routing and an answer whose routing has not happened or has
  // failed; otherwise a falsy value takes its place in the list. The busy state compares ids, so
  // that a running request marks its own row and not the others.
  const moreFor = (row: Submission): Actions => [
    form.routing &&
      ["none", "failed"].includes(row.routing.status) && {
        label: row.routing.status === "failed" ? t("answers.tryAgain") : t("answers.addToOpsweave"),
        isLoading: route.pendingInput?.id === row.id,
        onClick: () => route.start(row),
      },
    { label: t("answers.guestTickets"), onClick: () => onGuestTickets(row) },
    { label: t("answers.invite"), onClick: () => onInvite(row) },
  ];

  // Leaves out blank answers and those equal to the email or a name, which the person column
  // already shows. A row with first name "Ann" and the answers "Ann" and "Vegan" gives "Vegan".
  // The comparison is exact, so other spellings stay. The number of files comes last.
  function summaryOf(row: Submission): string {
    const texts = questions.map((each) => formatAnswer(each, row.answers[each.name] ?? "", t("answers.yes")));
    const known = ["", row.email, row.firstName, row.lastName, nameOf(row)];
    const files = row.files.length ? [t("answers.filesCount", { count: row.files.length })] : [];
    return [...texts.filter((text) => !known.includes(text)), ...files].join(" · ");
  }

  // When the open row has left the list, its follower has moved up to its index. With A, B, C and
  // B open at 1, the next is at 2; once B is gone the rows are A, C, and the next is at 1. The
  // previous one is at 0 both times. Past either end the lookup is undefined, and so is the
  // handler.
  function stepsFrom(at: number) {
    const [previous, next] = [rows[at - 1], rows[listed ? at + 1 : at]];
    return {
      onPrevious: previous && (() => open(previous)),
      onNext: next && (() => open(next)),
      previousLabel: t("answers.previous"),
      nextLabel: t("answers.next"),
    };
  }

  const columns: DataTableColumn<Submission>[] = [
    {
      key: "person",
      title: t("answers.columns.person"),
      width: "minmax(200px, 1fr)",
      render: (row) => <PersonCell variant="condensed" name={nameOf(row) || t("answers.noName")} email={row.email} />,
    },
    {
      key: "answers",
      title: t("answers.columns.answers"),
      width: "minmax(180px, 1.2fr)",
      // A dash stands in when nothing is left of the summary. The second line has the day first
      // and then the tags, if there are any.
      render: (row) => (
        <div className="tw:min-w-0">
          <div className="tw:truncate">{summaryOf(row) || "—"}</div>
          <div className="tw:truncate tw:text-xs tw:text-ink-soft">
            {[format.day(row.createdAt), ...row.tags].join(" · ")}
          </div>
        </div>
      ),
    },
    {
      key: "status",
      title: t("answers.columns.status"),
      width: "110px",
      isMobileSummary: true,
      render: (row) => <DecisionBadge {...row} />,
    },
    ...(form.routing
      ? [
          {
            key: "routing",
            title: t("answers.columns.opsweave"),
            width: "180px",
            render: (row: Submission) => <RoutingBadge {...row} />,
          },
        ]
      : []),
  ];

  return (
    <>
      {!list.isEmpty && (
        <FilterBar
          {...filterBar}
          search={{ ...filterBar.search, placeholder: t("answers.filters.search") }}
          end={
            <Button
              variant="tertiary"
              startIcon={<Icon name="download" />}
              isLoading={exportAnswers.isPending}
              onClick={() => exportAnswers.start({ ...filters, search: filterBar.search.value })}
            >
              {t("answers.export")}
            </Button>
          }
        >
          {filter(
            "status",
            t("answers.filters.anyStatus"),
            STATUSES.map((value) => ({ value, label: t(`answers.status.${value}`) })),
          )}
          {form.routing &&
            filter(
              "routing",
              t("answers.filters.anyRouting"),
              ROUTING_STATES.map((value) => ({ value, label: t(`answers.routing.${value}`) })),
            )}
          {filter(
            "question",
            t("answers.filters.anyQuestion"),
            questions.map(({ name, label }) => ({ value: name, label })),
          )}
          {asked &&
            (isChoice(asked) ? (
              filter(
                "answer",
                t("answers.filters.answer"),
                (asked.options ?? []).map(({ name, value }) => ({ value, label: name })),
              )
            ) : (
              <TypedFilter
                key={asked.name}
                label={t("answers.filters.answer")}
                first={filters.answer}
                onChange={(answer) => setFilters({ answer })}
              />
            ))}
        </FilterBar>
      )}
      <LoadState
        of={list}
        isEmpty={(rows) => !rows.length && !list.table.isLoading}
        loading={<LoadingPanel label={t("answers.loading")} />}
        failedTitle={t("errors.loadTitle")}
        empty={
          list.isNarrowed ? (
            <EmptyState
              iconName="input-search"
              title={t("answers.emptyFilteredTitle")}
              description={t("answers.emptyFilteredBody")}
            />
          ) : (
            <EmptyState iconName="notes" title={t("answers.emptyTitle")} description={t("answers.emptyBody")} />
          )
        }
      >
        {() => (
          <DataTable
            {...list.table}
            aria-label={t("answers.columns.answers")}
            columns={columns}
            onRowClick={open}
            rowMenu={(row) => [
              { label: t("answers.view"), onClick: () => open(row) },
              row.status !== "accepted" && {
                label: t("answers.accept"),
                // Hidden only for answers that are accepted already, so a declined one can still
                // be accepted. Declining below works the same way round.
                onClick: () => setStatus.start({ submission: row, status: "accepted" }),
              },
              ...moreFor(row),
              row.status !== "declined" && {
                label: t("answers.decline"),
                variant: "danger",
                onClick: () => setStatus.start({ submission: row, status: "declined" }),
              },
            ]}
          />
        )}
      </LoadState>
      {viewed && (
        <SubmissionPanel
          form={form}
          submission={viewed}
          actions={actions}
          more={moreFor(viewed)}
          steps={stepsFrom(listed ? rows.indexOf(listed) : opened!.at)}
          onClose={() => setOpenId(undefined)}
        />
      )}
    </>
  );
}

/** Holds its own text: the address takes a moment to follow the keys. */
function TypedFilter({ label, first, onChange }: { label: string; first: string; onChange: (text: string) => void }) {
  // `first` counts at mounting only. The parent therefore keys this field by the question's name:
  // another question mounts a new field, and the old text does not stay behind.
  const [typed, setTyped] = useState(first);
  return (
    <SearchInput
      placeholder={label}
      value={typed}
      onChange={(text) => {
        // The field keeps the text as typed while the filter gets it trimmed. Were the trimmed
        // text shown, the space after "New" would vanish before "York" could be typed.
        setTyped(text);
        onChange(text.trim());
      }}
    />
  );
}
