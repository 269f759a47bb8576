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
}

/** A sentence on what each text costs, where the price is known: only marketing costs something. */
export function TextPrice({ brandId, purpose, message: { channel, smsBody } }: Props) {
  const { t } = useTranslation("messaging", { keyPrefix: "automations" });
  const format = useFormat();
  const isPaid = channel === "sms" && purpose === "marketing";
  const { data: sender } = useQuery({ ...senderQuery(brandId), enabled: isPaid });
  if (!isPaid || !sender?.perSegmentCents) return null;
  const cost = format.money(countSms(smsBody).segments * sender.perSegmentCents, sender.currency);
  return sentenceGap() + t("textPrice", { cost });
}
