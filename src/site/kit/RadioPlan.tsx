/*
 * Shows the radio channels of an event as cards, with the call signs of each channel inside. Four
 * pieces of state decide which dialog is open: one for a channel, one for a call sign, one for the
 * printed sheet, and the question that `useConfirm` asks before a channel is deleted. Those who
 * may not edit get the same cards and can print, but have no buttons or menus that change
 * anything. Channels and departments are separate collections, joined here by the department's id.
 */
import { useState } from "react";
import { RowMenu } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { departments as departmentList } from "@/people/departments";
import { useCollection } from "@/workspace/useCollection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useLostPropertyLabels } from "../lost-property/useLostPropertyLabels";
import { CallSignDialog, RadioChannelDialog, RadioSheetDialog } from "./radio-dialogs";
import { radioChannels, useRadioActions, type CallSign, type RadioChannel } from "./radio-plan";

/** Who uses which channel, and by what call sign. */
export function RadioPlan({ mayEdit }: { mayEdit: boolean }) {
  const { t } = useLostPropertyLabels();
  const channels = useCollection(radioChannels);
  const departments = useCollection(departmentList).rows;
  const { removeCallSign } = useRadioActions(useWorkspace().eventId);
  const { confirm, dialog } = useConfirm();
  // Undefined means closed, an empty object means a new channel, and an object with a channel
  // means editing that one. `setEdited({})` therefore opens the dialog, as an empty object is
  // truthy.
  const [edited, setEdited] = useState<{ channel?: RadioChannel }>();
  // The channel is needed in both cases: without `sign` the dialog adds a call sign to it, with
  // `sign` it edits that one.
  const [signing, setSigning] = useState<{ channel: RadioChannel; sign?: CallSign }>();
  // As colleagues have left it meanwhile.
  const signed = channels.rows.flatMap(({ callSigns }) => callSigns).find(({ id }) => id === signing?.sign?.id);
  // `signed` is searched for across all channels, not just the one the dialog was opened from, so
  // a call sign that has moved to another channel is still found. If it is gone altogether, the
  // dialog falls back to the copy it was opened with.
  const [isPrinting, setPrinting] = useState(false);
  // False for those who may not edit, which React renders as nothing. The same element serves the
  // empty state and the row above the cards, so the first channel can be added as well as later
  // ones.
  const add = mayEdit && (
    <Button variant="tertiary" startIcon={<Icon name="plus" />} onClick={() => setEdited({})}>
      {t("radio.addChannel")}
    </Button>
  );

  // Asks first and waits for the answer, which the user gives in the `dialog` element rendered at
  // the end of the component. Without that element in the output the question would not be seen.
  async function remove(channel: RadioChannel): Promise<void> {
    const question = {
      title: t("radio.removeTitle"),
      message: t("radio.removeBody", { name: channel.name }),
      confirmLabel: t("common:delete"),
      tone: "danger" as const,
    };
    // The removal is started but not awaited, so this function is done as soon as the question has
    // been answered.
    if (await confirm(question)) void channels.remove(channel);
  }

  // The dialogs sit beside `LoadState` and not inside its list, because the button in the empty
  // state has to open the channel dialog when there are no cards. For a call sign, `sign` comes
  // after the spread on purpose: it replaces the copy in `signing` with the fresh one.
  return (
    <>
      <LoadState
        of={channels}
        empty={
          <EmptyState iconName="users" title={t("radio.emptyTitle")} description={t("radio.emptyBody")} actions={add} />
        }
      >
        {(rows) => (
          <>
            <div className="tw:flex tw:flex-wrap tw:gap-2">
              {add}
              <Button variant="tertiary" startIcon={<Icon name="printer" />} onClick={() => setPrinting(true)}>
                {t("radio.print")}
              </Button>
            </div>
            <ul className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:grid-cols-2">
              {rows.map((channel) => (
                <li key={channel.id} className="tw:min-w-0">
                  <Card
                    className="tw:h-full"
                    contentClassName="tw:flex tw:flex-col tw:gap-3"
                    title={`${channel.channelLabel} · ${channel.name}`}
                    subtitle={[departments.find(({ id }) => id === channel.departmentId)?.name, channel.notes]
                      .filter(Boolean)
                      .join(" · ")}
                    rightAction={
                      mayEdit && (
                        <RowMenu
                          name={channel.name}
                          actions={[
                            { label: t("radio.editChannel"), onClick: () => setEdited({ channel }) },
                            { label: t("common:delete"), variant: "danger", onClick: () => void remove(channel) },
                          ]}
                        />
                      )
                    }
                  >
                    <RecordList>
                      {channel.callSigns.map((sign) => (
                        <RecordRow
                          key={sign.id}
                          title={sign.callSign}
                          notes={[sign.personName, sign.role]}
                          rowMenu={
                            mayEdit && [
                              { label: t("common:edit"), onClick: () => setSigning({ channel, sign }) },
                              {
                                label: t("common:remove"),
                                variant: "danger",
                                // Goes to the action directly, without the question that `remove`
                                // asks before it deletes a whole channel.
                                onClick: () => removeCallSign.start(sign),
                              },
                            ]
                          }
                        />
                      ))}
                    </RecordList>
                    {!channel.callSigns.length && (
                      <p className="tw:text-sm tw:text-ink-soft">{t("radio.noCallSigns")}</p>
                    )}
                    {mayEdit && (
                      <Button size="sm" variant="tertiary" fitContent onClick={() => setSigning({ channel })}>
                        {t("radio.addCallSign")}
                      </Button>
                    )}
                  </Card>
                </li>
              ))}
            </ul>
          </>
        )}
      </LoadState>
      {edited && <RadioChannelDialog {...edited} departments={departments} onClose={() => setEdited(undefined)} />}
      {signing && <CallSignDialog {...signing} sign={signed ?? signing.sign} onClose={() => setSigning(undefined)} />}
      {isPrinting && (
        <RadioSheetDialog channels={channels.rows} departments={departments} onClose={() => setPrinting(false)} />
      )}
      {dialog}
    </>
  );
}
