/*
 * Lists the personal access tokens and lets the user create, rotate and revoke them. The writes go
 * through `useWrite`, which is given the key of the list to refresh; rotating and revoking also
 * pass a question to confirm. Values of new tokens aren't part of the list: they live in `shown`,
 * each in its own callout, until the user hides them, the token is rotated or revoked, or the
 * component unmounts. After that they can't be shown again from here.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { notifyError, notifySuccess } from "@/kernel/store/notices";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Callout } from "@/kit/status/Callout";
import { Card } from "@/kit/layout/Card";
import { Icon } from "@/kit/icons/Icon";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { parseUtc } from "@/kit/values/parse-utc";
import { sentenceGap } from "@/kit/values/sentences";
import { accountKeys } from "../settings/account";
import { SecretValue } from "../settings/SecretValue";
import { SectionFailure } from "../settings/SectionFailure";
import { NewTokenDialog } from "./NewTokenDialog";
import { createToken, listTokens, revokeToken, rotateToken, type AccessToken, type NewToken } from "./token-service";

export function AccessTokensSection() {
  const { t } = useTranslation("auth");
  const format = useFormat();
  const tokens = useQuery({ queryKey: accountKeys.tokens, queryFn: listTokens });
  const [isCreating, setIsCreating] = useState(false);
  // A second new token must not take away one that isn't copied yet.
  const [shown, setShown] = useState<NewToken[]>([]);
  // Matches by id, so it serves a callout's own button as well as a listed token that has just
  // been rotated or revoked.
  const hide = ({ id }: AccessToken) => setShown((all) => all.filter((each) => each.id !== id));

  function show(token: NewToken | null, how: "created" | "rotated"): void {
    // Null means that the request succeeded but its answer held no value, so there is nothing to
    // copy and the user gets an error instead of a callout.
    if (!token) return notifyError(t(`pat.${how}NoValueError`), 10);
    // The newest comes first, above values that still wait to be copied.
    setShown((all) => [token, ...all]);
    notifySuccess(t(`pat.${how}Success`), 8);
  }

  const refreshes = { queryKey: accountKeys.tokens };
  // Takes the action first and the token later: `question("rotate")` is itself a function, which
  // lets the title name the token that the write is started with.
  const question = (action: "rotate" | "revoke") => (token: AccessToken) => ({
    title: t(`pat.${action}.title`, { name: token.name }),
    message: t(`pat.${action}.explain`),
    confirmLabel: t(`pat.${action}.confirm`),
    tone: action === "revoke" ? ("danger" as const) : ("default" as const),
  });
  const create = useWrite({ write: createToken, refreshes, onSuccess: (token) => show(token, "created") });
  const rotate = useWrite({
    write: rotateToken,
    refreshes,
    confirm: question("rotate"),
    onSuccess(rotated, token) {
      // The old value goes before the new one is added. In the other order, a rotation that kept
      // the token's id would have its new value filtered out at once.
      hide(token);
      show(rotated, "rotated");
    },
  });
  const revoke = useWrite({
    write: revokeToken,
    refreshes,
    confirm: question("revoke"),
    // A revoked token may still have its value on display from when it was made; that value is of
    // no more use.
    onSuccess: (_, token) => hide(token),
    success: (_, { name }) => t("pat.revokedSuccess", { name }),
  });
  // Lets the row buttons look up their write by the same word that picks their texts.
  const actions = { rotate, revoke };

  // Without `timeStyle` only the day is given. The end of a replaced token's value is shown with
  // its time as well.
  const dayOf = (moment: string, timeStyle?: "short") => format.moment(moment, { dateStyle: "medium", timeStyle });
  // Compares with the moment of the last successful read, not with the running clock. A token that
  // expires at 12:00 in a list read at 11:59 is still worded as expiring at 12:05, until the list
  // is read again. Before the first read `dataUpdatedAt` is 0, so a token that was just made isn't
  // called expired. Without an expiry the text says that it never expires.
  const expiryOf = ({ expiresAt }: AccessToken) =>
    expiresAt
      ? t(Number(parseUtc(expiresAt)) < tokens.dataUpdatedAt ? "pat.expired" : "pat.expires", {
          date: dayOf(expiresAt),
        })
      : t("pat.neverExpires");

  return (
    <Card
      icon="shared-node"
      title={t("pat.title")}
      aria-label={t("pat.title")}
      subtitle={t("pat.description")}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      {shown.map((token) => (
        <Callout key={token.value} iconName="tick-circle">
          <p>
            <strong className="tw:font-semibold">{token.name}</strong>
            <span className="tw:block">
              {t("pat.shownOnce")}
              {sentenceGap()}
              {token.oldTokenExpiresAt
                ? t("pat.oldWorksUntil", { date: dayOf(token.oldTokenExpiresAt, "short") })
                : `${expiryOf(token)}.`}
            </span>
          </p>
          <SecretValue value={token.value} copyLabel={t("pat.copy")} />
          <Button variant="tertiary" size="sm" onClick={() => hide(token)}>
            {t("pat.copied")}
          </Button>
        </Callout>
      ))}
      {tokens.isPending && <LoadingPanel rows={1} />}
      {tokens.isError && <SectionFailure of={tokens} message={t("pat.loadFailed")} retryLabel={t("common:tryAgain")} />}
      {tokens.data?.length === 0 && <p className="tw:text-ink-soft">{t("pat.none")}</p>}
      <RecordList isFramed>
        {tokens.data?.map((token) => (
          <RecordRow
            key={token.id}
            title={token.name}
            notes={[
              expiryOf(token),
              token.lastUsedAt && t("pat.lastUsed", { date: dayOf(token.lastUsedAt) }),
              token.lastUsedAt === null && t("pat.neverUsed"),
            ]}
          >
            {(["rotate", "revoke"] as const).map((action) => (
              <Button
                key={action}
                variant={action === "revoke" ? "secondary" : "tertiary"}
                size="xs"
                disabled={rotate.isPending || revoke.isPending}
                isLoading={actions[action].pendingInput?.id === token.id}
                onClick={() => actions[action].start(token)}
              >
                {t(`pat.${action}.action`)}
              </Button>
            ))}
          </RecordRow>
        ))}
      </RecordList>
      <Button variant="tertiary" fitContent startIcon={<Icon name="plus" />} onClick={() => setIsCreating(true)}>
        {t("pat.new")}
      </Button>
      <NewTokenDialog isOpen={isCreating} onCreate={create} onClose={() => setIsCreating(false)} />
      {rotate.dialog}
      {revoke.dialog}
    </Card>
  );
}
