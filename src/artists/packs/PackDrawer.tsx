/*
 * Shows one document pack in a drawer: its details, its parts and its past sends, with buttons to
 * remove, change, link or send it. The drawer loads the pack by its id and hands the loaded data
 * to the content and the list of sends, which keep no state of their own. The state for the
 * dialogs sits in the drawer, so one dialog can lead to another: starting a send opens its
 * results, and the results can lead back to the send dialog with recipients chosen beforehand.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { RowCard } from "@/kit/layout/RowCard";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useDocumentPackLabels } from "../useDocumentPackLabels";
import { packQuery, sendStateOf, type DocumentPack, type SendSummary } from "./packs";
import { PackSendResultsModal } from "./PackSendResultsModal";
import { SendPackDialog } from "./SendPackDialog";
import { SharePackDialog } from "./SharePackDialog";
import { useDocumentPackParts } from "./useDocumentPackParts";
import { useDocumentPackMutations } from "./useDocumentPackMutations";

interface PackDrawerProps {
  packId: string;
  /**
   * Gets the pack as loaded here, so its button appears only once there is data.
   */
  onEdit: (pack: DocumentPack) => void;
  /**
   * Also runs after a removal that succeeds. If the removal's promise rejects, the drawer stays
   * open and the rejection ends there.
   */
  onClose: () => void;
}

export function PackDrawer({ packId, onEdit, onClose }: PackDrawerProps) {
  const { t } = useDocumentPackLabels();
  const { eventId } = useWorkspace();
  const pack = useQuery(packQuery(eventId, packId));
  // Besides being callable, remove carries its pending state and a dialog. That dialog has to stay
  // in the drawer's body, outside the loading state.
  const { remove } = useDocumentPackMutations(eventId);
  // Undefined keeps the send dialog closed. An empty object opens it with nobody ticked
  // beforehand, and { again } opens it with those recipients ticked. The wrapping object is what
  // makes an opening without recipients truthy.
  const [sendsTo, setSendsTo] = useState<{ again?: string[] }>();
  const [isSharing, setSharing] = useState(false);
  // The id of the send whose results are open. It is set from two places: a row in the list of
  // sends, and the send dialog once a send has started.
  const [openSend, setOpenSend] = useState<string>();
  const { data } = pack;
  // True for a pack without parts and also while nothing is loaded, since !undefined and !0 are
  // both true. It disables the link and send buttons, but not change or remove.
  const isEmpty = !data?.items.length;

  return (
    <Drawer
      open
      isBodyTabStop
      title={data?.name ?? t("loading")}
      closeLabel={t("actions.close")}
      panelClassName="tw:w-[560px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        data && (
          <>
            <Button
              variant="tertiary"
              className="tw:mr-auto"
              isLoading={remove.isPending}
              onClick={() => void remove(data).then(onClose, () => {})}
            >
              {t("drawer.remove")}
            </Button>
            <Button variant="tertiary" onClick={() => onEdit(data)}>
              {t("drawer.change")}
            </Button>
            <Button variant="tertiary" disabled={isEmpty} onClick={() => setSharing(true)}>
              {t("drawer.link")}
            </Button>
            <Button disabled={isEmpty} onClick={() => setSendsTo({})}>
              {t("drawer.send")}
            </Button>
          </>
        )
      }
    >
      <LoadState of={pack} failedTitle={t("errors.loadTitle")}>
        {(shown) => (
          <>
            <PackContent pack={shown} />
            <PackSends sends={shown.sends} onOpen={setOpenSend} />
          </>
        )}
      </LoadState>
      {remove.dialog}
      {data && sendsTo && (
        <SendPackDialog
          pack={data}
          ticked={sendsTo.again}
          onStarted={setOpenSend}
          onClose={() => setSendsTo(undefined)}
        />
      )}
      {data && isSharing && <SharePackDialog pack={data} onClose={() => setSharing(false)} />}
      {openSend && (
        <PackSendResultsModal
          sendId={openSend}
          onSendAgain={(again) => {
            // Both updates belong to one press, so React draws them together: the results give way
            // to the send dialog without a moment in which neither shows.
            setOpenSend(undefined);
            setSendsTo({ again });
          }}
          onClose={() => setOpenSend(undefined)}
        />
      )}
    </Drawer>
  );
}

/**
 * The parts keep the order of the array, which is why their index can serve as key in a list that
 * isn't edited here. A part whose file is missing shows a warning in place of the help text for
 * its kind. A pack without parts gets a callout instead of an empty list.
 */
function PackContent({ pack }: { pack: DocumentPack }) {
  const { t, audienceLabel } = useDocumentPackLabels();
  const { nameOf, isFileMissing } = useDocumentPackParts();
  return (
    <>
      <DefinitionList>
        <DefinitionItem label={t("drawer.for")}>{audienceLabel(pack.audience)}</DefinitionItem>
        <DefinitionItem label={t("drawer.linkDays")}>{t("drawer.days", { count: pack.linkDays })}</DefinitionItem>
        <DefinitionItem label={t("drawer.withLink")}>
          {t("drawer.people", { count: pack.peopleWithLink })}
        </DefinitionItem>
      </DefinitionList>
      {pack.intro && (
        <Part title={t("drawer.intro")}>
          <p className="tw:wrap-anywhere tw:whitespace-pre-line">{pack.intro}</p>
        </Part>
      )}
      <Part title={t("drawer.parts")}>
        {pack.items.length ? (
          <ol className="tw:divide-y tw:divide-line">
            {pack.items.map((part, index) => (
              <RecordRow
                key={index}
                title={nameOf(part)}
                notes={
                  isFileMissing(part) ? (
                    <span className="tw:text-danger">{t("drawer.fileMissing")}</span>
                  ) : (
                    t(`drawer.partHelp.${part.kind}`)
                  )
                }
              />
            ))}
          </ol>
        ) : (
          <Callout className="tw:mt-2">{sentences(t("drawer.noParts"), t("drawer.emptyPack"))}</Callout>
        )}
      </Part>
    </>
  );
}

/**
 * A send of kind "link" is worded as a link that was made and has no status badge, because no
 * email went out whose progress could be shown. Any other kind is worded as emailed. Each row
 * hands back only the send's id, and the results load the rest themselves.
 */
function PackSends({ sends, onOpen }: { sends: SendSummary[]; onOpen: (sendId: string) => void }) {
  const { t, dateTimeLabel } = useDocumentPackLabels();
  return (
    <Part title={t("drawer.sends")}>
      {!sends.length && <p className="tw:text-ink-soft">{t("drawer.noSends")}</p>}
      <div className="tw:flex tw:flex-col tw:gap-2">
        {sends.map((send) => (
          <RowCard
            key={send.id}
            title={t(send.kind === "link" ? "drawer.linkMade" : "drawer.emailed", {
              count: send.recipientCount,
              when: dateTimeLabel(send.createdAt),
            })}
            badge={send.kind !== "link" && <PackSendStatusBadge send={send} />}
            onOpen={() => onOpen(send.id)}
          />
        ))}
      </div>
    </Part>
  );
}

/**
 * The status comes from sendStateOf, not straight from a field of the send, so the badge follows
 * the rule kept there.
 */
const PackSendStatusBadge = ({ send }: { send: SendSummary }) => (
  <StatusBadge
    size="small"
    status={sendStateOf(send)}
    texts="eventDocumentPacks:sendStatus"
    exceptions={{ not_started: "danger", finished: "success" }}
  />
);
