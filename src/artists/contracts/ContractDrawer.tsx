/*
 * Shows one contract in a drawer, with the steps that its status allows in the footer.
 * `ContractDrawer` loads the contract and passes it to `ContractActions`, which keeps track of the
 * open dialog and of the version it was opened with. Sending, countersigning and voiding use that
 * version, so a change made meanwhile by a colleague isn't acted on unread. Revising and amending
 * lead to another contract, which `onOpen` puts in this one's place.
 */
import { useQuery } from "@tanstack/react-query";
import { useState, type ReactNode } from "react";
import { queryClient } from "@/kernel/cache/query-client";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { Drawer } from "@/kit/dialogs/Drawer";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { RecordPeople } from "@/workspace/RecordPeople";
import { closeOnConflict } from "./close-on-conflict";
import { contractQuery, type Contract } from "../contracts";
import { ContractText } from "../ContractText";
import { HubLink } from "../HubLink";
import { saveContractHtml } from "../save-contract-html";
import { useContractsLabels } from "../useContractsLabels";
import { isSignedByBoth, missingDetails } from "./contract-steps";
import { ContractCountersignDialog } from "./ContractCountersignDialog";
import { ContractHistory, ContractOverview, ContractSignatureLine } from "./ContractOverview";
import { MissingDetails } from "./MissingDetails";
import { ContractSendDialog } from "./ContractSendDialog";
import { EditContractDialog } from "./EditContractDialog";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { useContractActions } from "./useContractActions";

interface ContractDrawerProps {
  eventId: string;
  contractId: string;
  /**
   * Without it the footer offers just the signed copy, once both sides have signed.
   */
  canEdit: boolean;
  /** Shows another contract in this one's place. */
  onOpen: (contractId: string) => void;
  onClose: () => void;
}

/**
 * The footer waits for the data, so `ContractActions` can rely on having a contract. It remains
 * mounted while the drawer is open, which is why an open dialog survives a refresh of the
 * contract.
 */
export function ContractDrawer({ eventId, contractId, canEdit, onOpen, onClose }: ContractDrawerProps) {
  const { t } = useContractsLabels();
  const contract = useQuery(contractQuery(eventId, contractId));
  // Until the contract is there, the title is the section's and has no link. Later it links to the
  // act's hub if the contract belongs to a booking.
  const { counterpartyName: name = t("section.title"), talentBookingId: actId } = contract.data ?? {};
  // What is shown depends on the status: the notice about the event appears while a contract is a
  // draft or waits for a signature, and the missing details just for a draft.
  return (
    <Drawer
      open
      isBodyTabStop
      title={actId ? <HubLink hub={{ kind: "performer", id: actId }}>{name}</HubLink> : name}
      panelClassName="tw:w-[680px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={contract.data && <ContractActions {...{ eventId, canEdit, onOpen }} contract={contract.data} />}
    >
      <LoadState of={contract}>
        {(data) => (
          <>
            {/^(draft|sent|counterparty_signed)$/.test(data.status) && <EventOffNotice />}
            <ContractOverview contract={data} />
            {data.status === "draft" && <MissingDetails clauses={data.document?.clauses} />}
            <ContractText {...data} />
            {data.signatures.length > 0 && (
              <div>
                {data.signatures.map((signature) => (
                  <ContractSignatureLine key={signature.party} contract={data} signature={signature} />
                ))}
              </div>
            )}
            <ContractHistory contract={data} />
            <RecordPeople
              kind="contract"
              id={data.id}
              label={data.counterpartyName}
              version={data.version}
              hasOwnHistory={data.history.length > 0}
            />
          </>
        )}
      </LoadState>
    </Drawer>
  );
}

/**
 * A contract can be sent when it has an address to go to and no clause has details missing. This
 * decides both what the send button opens and what follows after an address is saved.
 */
const isReady = ({ counterpartyEmail, document }: Contract): boolean =>
  !!counterpartyEmail && !missingDetails(document?.clauses).length;

type ContractActionsProps = Pick<ContractDrawerProps, "eventId" | "canEdit" | "onOpen"> & { contract: Contract };

/** What can be done with a contract as it stands; the next step comes last. */
function ContractActions({ eventId, contract, canEdit, onOpen }: ContractActionsProps) {
  const { t } = useContractsLabels();
  // Each action has its own pending state, so a button shows loading for its own request alone.
  const actions = useContractActions(eventId);
  const { id: contractId, version, status, document } = contract;
  // Dialog and version are kept together, because the version must be that of the moment of
  // opening and not of a later refresh. Undefined means that no dialog is open.
  const [opened, setOpened] = useState<{
    dialog: "edit" | "address" | "send" | "countersign" | "void";
    version: number;
  }>();
  // `as` is the contract whose version counts. It is the drawn one by default; `sendIfReady`
  // passes the newer one from the cache.
  const open = (dialog: NonNullable<typeof opened>["dialog"], as = contract) =>
    setOpened({ dialog, version: as.version });
  const close = () => setOpened(undefined);
  /** Written for a version that a colleague has changed: it waits until the user has read theirs. */
  const [message, setMessage] = useState("");
  const { dialog } = opened ?? {};
  // Says for each dialog whether the contract has moved past it. Once a contract becomes "sent",
  // the send dialog is over. The check below calls `close` while rendering, which React allows for
  // a component's own state; it draws again at once with `dialog` undefined, so this can't loop.
  const isOver = {
    // Nobody's typed terms vanish because a colleague sends the contract.
    edit: false,
    address: false,
    send: status !== "draft",
    countersign: status !== "counterparty_signed",
    void: status === "voided",
  };
  // A dialog goes for good with the state that it is for, also when a colleague was first or an answer was lost.
  if (dialog && isOver[dialog]) close();
  /** What the user saw when the dialog opened: nobody sends or signs what a colleague has changed behind it. */
  const seen = { contractId, version: opened?.version ?? version };
  /** The address may just have been saved, and the drawer not be drawn with it yet. */
  function sendIfReady() {
    // If the drawer was drawn with version 4 and saving the address made it 5, the cache has 5,
    // and the send dialog must open with that; with 4 the server would be told of an outdated
    // version. This also runs when the address dialog is closed without saving, and then a
    // contract that still isn't ready just closes it.
    const saved = queryClient.getQueryData<Contract>(contractQuery(eventId, contractId).queryKey);
    if (saved && isReady(saved)) open("send", saved);
    else close();
  }

  // The name for the saved copy: party, title and day, joined by " - ". The slice keeps the first
  // ten characters, the length of a day written as YYYY-MM-DD. Empty or absent parts are left out.
  const copyName = [contract.counterpartyName, document?.title, document?.eventDate.slice(0, 10)]
    .filter(Boolean)
    .join(" - ");
  // Falls back to the other party's name when no separate signatory is known.
  const signer = contract.signatoryName ?? contract.counterpartyName;
  // Shared by three statuses. It is the main button for a declined contract, where it is the one
  // next step, and stays in the background elsewhere. The promise gives the id of the contract to
  // show next; the empty second handler keeps a refusal from becoming an unhandled rejection.
  const revise = (
    <Button
      variant={status === "declined" ? "primary" : "tertiary"}
      isLoading={actions.revise.isPending}
      data-confirms
      onClick={() => void actions.revise({ contractId, version, status, signer }).then(onOpen, () => {})}
    >
      {t("drawer.revise")}
    </Button>
  );
  // Keyed by status; "voided" has no entry, so nothing is offered for it. For a draft, `isReady`
  // chooses between sending at once and first asking for what is missing through the edit dialog.
  const next: Record<string, ReactNode> = {
    draft: (
      <>
        <Button variant="tertiary" onClick={() => open("edit")}>
          {t("drawer.edit")}
        </Button>
        <Button onClick={() => open(isReady(contract) ? "send" : "address")}>{t("send.confirm")}</Button>
      </>
    ),
    sent: (
      <>
        {revise}
        <Button isLoading={actions.remind.isPending} data-confirms onClick={() => actions.remind.start(contractId)}>
          {t("drawer.remind")}
        </Button>
      </>
    ),
    counterparty_signed: (
      <>
        {revise}
        <Button onClick={() => open("countersign")}>{t("countersign.confirm")}</Button>
      </>
    ),
    declined: revise,
    fully_signed: (
      <Button
        variant="tertiary"
        isLoading={actions.amend.isPending}
        data-confirms
        onClick={() => void actions.amend(contractId).then(onOpen, () => {})}
      >
        {t("drawer.amend")}
      </Button>
    ),
  };

  // Voiding is offered in any status but "voided", to those who may edit, while the signed copy
  // doesn't ask for that right. In the countersign dialog, `close` follows the `catch`, so it runs
  // after a success and also after a failure that `closeOnConflict` doesn't throw again; one that
  // it does throw leaves the dialog open. The void dialog adds a sentence for a contract that is
  // no longer a draft.
  return (
    <>
      {canEdit && status !== "voided" && (
        <Button variant="tertiary" className="tw:mr-auto" onClick={() => open("void")}>
          {t("drawer.void")}
        </Button>
      )}
      {canEdit && next[status]}
      {isSignedByBoth(contract) && (
        <Button
          isLoading={actions.signedCopy.isPending}
          onClick={() =>
            void actions.signedCopy(contractId).then(
              (html) => saveContractHtml(html, copyName),
              () => {},
            )
          }
        >
          {t("drawer.signedCopy")}
        </Button>
      )}
      {actions.revise.dialog}
      {(dialog === "edit" || dialog === "address") && (
        <EditContractDialog
          contract={contract}
          needsEmail={dialog === "address"}
          onSave={(draft, { saved }) => actions.update({ contractId, draft, saved })}
          onClose={dialog === "address" ? sendIfReady : close}
        />
      )}
      {dialog === "send" && (
        <ContractSendDialog
          contract={contract}
          message={message}
          onSend={(written) =>
            actions.send({ ...seen, message: written }).catch((failure) => {
              // Comes before the message is kept: if this throws, the next line is skipped and the
              // dialog's promise is rejected. If it returns, the text is stored and is there when
              // the send dialog opens again.
              closeOnConflict(failure);
              setMessage(written);
            })
          }
          onClose={close}
        />
      )}
      {dialog === "countersign" && (
        <ContractCountersignDialog
          contract={contract}
          onSign={(signing) =>
            actions
              .countersign({ ...seen, signing })
              .catch(closeOnConflict)
              .then(close)
          }
          onClose={close}
        />
      )}
      {dialog === "void" && (
        <ReasonDialog
          title={t("drawer.voidTitle")}
          body={sentences(
            t(status === "fully_signed" ? "drawer.voidOwed" : "drawer.voidBody"),
            status !== "draft" && t("drawer.voidToTell"),
          )}
          id="contracts-reason"
          label={t("drawer.voidReason")}
          confirmLabel={t("drawer.void")}
          cancelLabel={t("actions.back")}
          tone="danger"
          onConfirm={(reason) => actions.voidContract({ ...seen, reason }).catch(closeOnConflict)}
          onClose={close}
        />
      )}
    </>
  );
}
