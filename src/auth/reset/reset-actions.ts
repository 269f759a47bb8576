import { unwrapData } from "@/kernel/api/loose-values";
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import { parse, record, text } from "@/kernel/api/record";
import { postAttributes } from "../page/post-attributes";

const ResetAnswer = record({ success: trueUnlessDenied, message: text });

export interface NewPassword {
  password: string;
  repeatPassword: string;
}

/** What went through may be answered with a message alone, or with nothing. */
async function post(path: string, attributes: object) {
  const { data } = await postAttributes<object>(path, attributes);
  return parse(ResetAnswer, { ...data, ...(unwrapData(data) as object) });
}

/** Has the platform e-mail a reset link. */
export const RESTORE_PASSWORD = (email: string) => post("auth/restore-password", { email });

export const CHECK_RESET_PASSWORD_HASH = (query: { token?: string }) => post("auth/reset-password/check", query);

export const RESET_PASSWORD = ({ attributes }: { attributes: NewPassword & { token?: string } }) =>
  post("auth/reset-password", attributes);
