/*
 * Shows the engagements between collectives and hosts, seen from either side, and sends the
 * answers to them. `path` selects the list and is also the base of the answer's address, while
 * `side` decides the wording, the columns and whose turn it is. The accept button and the row menu
 * both start `respond`, which asks for confirmation where an answer takes something away and then
 * refreshes the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import type { Actions } from "@/kit/actions/Actions";
import { copyAndTell } from "@/kit/actions/copy-text";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { engagementsQuery, hostNameOf, type Engagement } from "./collective";

interface EngagementsProps {
  path: string;
  /** Who is looking. */
  side: Engagement["initiatedBy"];
  /**
   * Without it the answers disappear, but a promoter link can still be copied.
   */
  canManage: boolean;
}

/** A collective's deployments, or a host's collectives, with the answers that this side can give. */
export function Engagements({ path, side, canManage }: EngagementsProps) {
  const { t } = useTranslation("collectives");
  const format = useFormat();
  const engagements = useQuery(engagementsQuery(path));
  const respond = useWrite({
    // With the path `collectives/1/engagements` and id 783 this posts to
    // `collectives/1/engagements/783/respond`. The refresh names "collectives" besides `path`,
    // since a host's path doesn't start with it and an answer also changes what the collective's
    // pages show.
    write: ({ id, action }: { id: string; action: "accept" | "decline" | "end" }) =>
      apiClient.post(`${path}/${id}/respond`, { action }),
    refreshes: { path: [path, "collectives"] },
    // Accepting returns undefined and goes ahead without a dialog. Declining and ending give the
    // dialog its texts, looked up by the action's name, so a new action needs its own set of
    // translations.
    confirm: ({ action }) =>
      action === "accept"
        ? undefined
        : {
            title: t(`respond.${action}Title`),
            message: t(`respond.${action}Message`),
            confirmLabel: t(`respond.${action}`),
            tone: "danger",
          },
    success: (_, { action }) => t(`responded.${action}`),
  });

  // A pending engagement waits for the side that didn't start it. If the host started it, this is
  // true for the collective and false for the host.
  const isAsked = (row: Engagement) => row.status === "pending" && row.initiatedBy !== side;
  // "pending" is split by whose turn it is; other statuses are translated by their own name.
  const statusOf = (row: Engagement) =>
    row.status === "pending" ? t(isAsked(row) ? "status.yourTurn" : "status.theirTurn") : t(`status.${row.status}`);
  // A percentage is worded by its base, so 10 on "net" uses `commission.terms.net`; other types
  // use their own name as the key. Percent and amount are both passed and the translation takes
  // the one it needs. `commissionValue` is in whole units for the flat types, hence the conversion
  // to minor units before it is formatted as money.
  const termsOf = ({ commissionType, commissionValue, commissionBase, currency }: Engagement) =>
    t(`commission.terms.${commissionType === "percentage" ? commissionBase : commissionType}`, {
      percent: format.percent(commissionValue, { maximumFractionDigits: 2 }),
      amount: format.money(decimalToMinor(commissionValue, currency), currency),
    });
  // Builds a right-aligned column whose name is both its key and the end of its title's
  // translation key, so it must exist under `sales.`.
  const figure = (name: string, render: (row: Engagement) => string): DataTableColumn<Engagement> => ({
    key: name,
    title: t(`sales.${name}`),
    align: "right",
    render,
  });
  // The sales figures are columns for the host only, as the aggregate is meant for that side; the
  // collective has a separate sales tab.
  const columns: DataTableColumn<Engagement>[] = [
    {
      key: "name",
      title: t(side === "host" ? "collective" : "deployments.host"),
      isMobileSummary: true,
      isPrimaryTextColor: true,
      // Each side sees the name of the other one.
      render: (row) => (side === "host" ? row.collectiveName : hostNameOf(row)),
    },
    {
      key: "status",
      title: t("statusLabel"),
      isMobileSummary: true,
      render: (row) => <StatusBadge status={row.status} text={statusOf(row)} />,
    },
    { key: "commission", title: t("commission.label"), isMobileSummary: true, render: termsOf },
    ...(side === "host"
      ? [
          figure("ticketsSold", ({ aggregate }) => format.number(aggregate?.ticketsSold)),
          figure("revenue", ({ aggregate }) => format.money(aggregate?.grossRevenue, aggregate?.currency)),
          figure("commissionOwed", ({ aggregate }) => format.money(aggregate?.commissionOwed, aggregate?.currency)),
        ]
      : []),
  ];

  function menuOf(row: Engagement): Actions {
    // Gives false when the viewer can't manage, and the lists below pass that on as an absent
    // item.
    const answer = (action: "decline" | "end") =>
      canManage && {
        label: t(`respond.${action}`),
        variant: "danger" as const,
        onClick: () => respond.start({ id: row.id, action }),
      };
    // Someone who is asked finds only the refusal here, because accepting has a button of its own
    // in the row.
    if (isAsked(row)) return [answer("decline")];
    const copyLink = () => void copyAndTell(row.promoterLink, t("deployments.linkCopied"));
    // The link is listed only when there is one. Ending is offered while the engagement is active,
    // and also while it is pending with the other side, which withdraws one's own proposal.
    return [
      row.promoterLink && { label: t("deployments.copyLink"), onClick: copyLink },
      (row.status === "active" || row.status === "pending") && answer("end"),
    ];
  }

  const texts = side === "host" ? "host" : "deployments";
  return (
    <>
      <LoadState
        of={engagements}
        empty={<EmptyState iconName="team" title={t(`${texts}.empty`)} description={t(`${texts}.emptyHint`)} />}
      >
        {(rows) => (
          <DataTable
            aria-label={t("deployments.title")}
            columns={columns}
            data={rows}
            getRowId={({ id }) => id}
            actionsWidth="120px"
            getRowActions={(row) =>
              canManage && isAsked(row)
                ? [
                    {
                      type: "button",
                      content: t("respond.accept"),
                      buttonProps: { "data-confirms": true, isLoading: respond.pendingInput?.id === row.id },
                      onClick: ({ id }) => respond.start({ id, action: "accept" }),
                    },
                  ]
                : []
            }
            rowMenu={menuOf}
          />
        )}
      </LoadState>
      {respond.dialog}
    </>
  );
}
