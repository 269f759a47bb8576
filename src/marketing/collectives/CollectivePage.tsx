/*
 * Shows one collective under tabs, with the dialogs for editing it, inviting a member and engaging
 * a host. The route supplies the collective's id and the open tab; the loaded record then decides,
 * through `managesCollective`, which actions and tabs exist. One `dialog` state says which dialog
 * is open. The two writes here each name a path to refresh, and `save` reads the record anew
 * before it sends it whole.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { layOver } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { collectivePath, collectiveQuery, managesCollective, salesQuery } from "./collective";
import { CollectiveFormModal, toBody, type CollectiveDetails } from "./CollectiveFormModal";
import { CollectiveMemberHistory } from "./CollectiveMemberHistory";
import { CollectiveMembers } from "./CollectiveMembers";
import { DeploymentSalesCard } from "./DeploymentSalesCard";
import { EngageHostDialog } from "./engagement-dialogs";
import { Engagements } from "./Engagements";
import { InviteMemberModal, type MemberInvitation } from "./member-dialogs";

/**
 * Draws one card for each engagement's sales report, keyed by the engagement's id. The page adds
 * this tab for managers only, so the query doesn't run for ordinary members.
 */
function CollectiveSales({ collectiveId }: { collectiveId: string }) {
  const { t } = useTranslation("collectives", { keyPrefix: "sales" });
  const reports = useQuery({ ...salesQuery(collectiveId), staleTime: 0 });
  return (
    <LoadState
      of={reports}
      empty={<EmptyState iconName="performance" title={t("empty")} description={t("emptyHint")} />}
    >
      {(rows) => rows.map((row) => <DeploymentSalesCard key={row.engagement.id} {...row} />)}
    </LoadState>
  );
}

/**
 * The code appears as plain text beside a button that copies the same string. The page renders
 * this card only when the code isn't empty.
 */
function InviteCode({ code }: { code: string }) {
  const { t } = useTranslation("collectives", { keyPrefix: "inviteCode" });
  return (
    <Card title={t("title")} subtitle={t("hint")}>
      <div className="tw:flex tw:items-center tw:gap-2">
        <code className="tw:text-lg tw:font-medium tw:tracking-wider">{code}</code>
        <Clipboard text={code} ariaLabel={t("copy")} />
      </div>
    </Card>
  );
}

export function CollectivePage() {
  const { t } = useTranslation("collectives");
  const { collectiveId = "", tab } = useParams();
  // The id goes to the query as the route gives it; `collectivePath` does the URL encoding.
  const query = useQuery(collectiveQuery(collectiveId));
  // A single value instead of three flags, so two dialogs can't be open together; undefined means
  // none is.
  const [dialog, setDialog] = useState<"edit" | "invite" | "engage">();
  const close = () => setDialog(undefined);
  const path = collectivePath(collectiveId);
  const save = useWrite({
    // `values` is what the form holds now and `saved` is what it started from. With the server's
    // present record they make three versions for `layOver`, so that a field someone else changed
    // meanwhile can be told from one edited here.
    async write({ values, saved }: Record<"values" | "saved", CollectiveDetails>) {
      // A `staleTime` of 0 makes `fetchQuery` go to the server even when the record is cached.
      // With a cached copy, the PUT below could be built on an old state.
      const current = await queryClient.fetchQuery({ ...collectiveQuery(collectiveId), staleTime: 0 });
      // Only these three fields belong to the form; the role, the member count and the invite code
      // stay out of the body.
      const { name, purpose, description } = current;
      return apiClient.put(path, toBody(layOver({ name, purpose, description }, saved, values)));
    },
    refreshes: { path: "collectives" },
    success: t("saved"),
  });
  // The refresh is limited to this collective's path, whereas an edit refreshes "collectives"
  // because the name also shows in the list.
  const invite = useWrite({
    isLetter: true,
    write: (invitation: MemberInvitation, attempt) => apiClient.post(`${path}/invitations`, invitation, attempt),
    refreshes: { path },
    success: (_, { email }) => t("members.invited", { email }),
  });

  const collective = query.data;
  const back = { to: "/collectives", label: t("title") };
  // Covers both loading and failure, as `data` is undefined in either case, and leaves it to
  // `LoadState` to show which. The hooks are all called above this return; one placed below it
  // would change the order of hooks once the data arrives.
  if (!collective)
    return (
      <DashboardSectionShell title={t("collective")} back={back}>
        <LoadState of={query}>{() => null}</LoadState>
      </DashboardSectionShell>
    );

  // Without this right, a member gets the members and deployments tabs but no header actions, no
  // sales and no history.
  const canManage = managesCollective(collective);
  // The main button follows the tab: on "deployments" and "sales" it engages a host, and on the
  // others, or with no tab in the URL, it invites a member.
  const isAboutHosts = tab === "deployments" || tab === "sales";
  // The edit dialog stays mounted and is switched by `isOpen`. The other two are mounted only
  // while open, so they start with fresh state each time. An empty purpose or description is
  // filtered out before the join, which keeps a stray separator out of the subtitle.
  return (
    <DashboardSectionShell
      title={collective.name}
      subtitle={[collective.purpose, collective.description].filter(Boolean).join(" · ")}
      back={back}
      actions={
        canManage && (
          <Button startIcon={<Icon name="plus" />} onClick={() => setDialog(isAboutHosts ? "engage" : "invite")}>
            {t(isAboutHosts ? "engage.title" : "members.inviteTitle")}
          </Button>
        )
      }
      secondaryActions={[
        canManage && { label: t("editCollective"), startIcon: "edit", onClick: () => setDialog("edit") },
      ]}
      tabsPath={`/collectives/${collectiveId}`}
      tabs={[
        { value: "members", label: t("members.title"), content: <CollectiveMembers collective={collective} /> },
        {
          value: "deployments",
          label: t("deployments.title"),
          content: (
            <>
              <Engagements path={`${path}/engagements`} side="collective" canManage={canManage} />
              {collective.inviteCode && <InviteCode code={collective.inviteCode} />}
            </>
          ),
        },
        canManage && {
          value: "sales",
          label: t("sales.title"),
          content: <CollectiveSales collectiveId={collectiveId} />,
        },
        canManage && {
          value: "history",
          label: t("history.tab"),
          content: <CollectiveMemberHistory collectiveId={collectiveId} />,
        },
      ]}
    >
      <CollectiveFormModal
        isOpen={dialog === "edit"}
        title={t("editCollective")}
        submitLabel={t("common:save")}
        initialValues={collective}
        draftPlace={`collective/${collectiveId}`}
        onSubmit={save}
        onClose={close}
      />
      {dialog === "invite" && (
        <InviteMemberModal canGrantOwner={collective.role === "collective_owner"} onSubmit={invite} onClose={close} />
      )}
      {dialog === "engage" && <EngageHostDialog path={`${path}/engagements`} onClose={close} />}
    </DashboardSectionShell>
  );
}
