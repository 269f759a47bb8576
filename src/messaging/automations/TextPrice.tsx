import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { sentenceGap } from "@/kit/values/sentences";
import type { Channel, Purpose } from "../hub/messaging-records";
import { senderQuery } from "../settings/sms-sender";
import { countSms } from "../sms-count";

interface Props {
  brandId: string;
  purpose: Purpose | undefined;
  message: { channel: Channel; smsBody: string };
  /** How many get it, where that is known. */
  people?: number | null;
}

/** What a text costs in all, or else a sentence on what each costs, where the price is known. Only marketing costs. */
export function TextPrice({ brandId, purpose, message: { channel, smsBody }, people }: Props) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const isPaid = channel === "sms" && purpose === "marketing";
  const { data: sender } = useQuery({ ...senderQuery(brandId), enabled: isPaid });
  if (!isPaid || !sender?.perSegmentCents) return null;
  const each = countSms(smsBody).segments * sender.perSegmentCents;
  if (people) return t("send.cost", { cost: format.money(each * people, sender.currency) });
  return sentenceGap() + t("automations.textPrice", { cost: format.money(each, sender.currency) });
}
