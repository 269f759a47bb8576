import { Form, Formik } from "formik";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/Button";
import { FormField } from "@/kit/FormField";
import { Input } from "@/kit/Input";
import { getSafeServerMessage } from "@/kernel/api/http-errors";
import { transportErrorDetails } from "@/kernel/api/json-api";
import { LOGIN } from "@/kernel/session/session-actions";
import { useAppDispatch } from "@/kernel/store/store";

export function SignInPage() {
  const { t } = useTranslation("auth");
  const dispatch = useAppDispatch();
  const [failure, setFailure] = useState<string>();

  async function signIn(attributes: { username: string; password: string }): Promise<void> {
    setFailure(undefined);
    try {
      await dispatch(LOGIN({ attributes }));
    } catch (error) {
      setFailure(getSafeServerMessage(error, transportErrorDetails.request_failed));
    }
  }

  return (
    <main className="tw:mx-auto tw:max-w-sm tw:p-6">
      <h1 className="tw:mb-4 tw:text-2xl tw:font-semibold">{t("loginForm.title")}</h1>
      <Formik initialValues={{ username: "", password: "" }} onSubmit={signIn}>
        {({ isSubmitting }) => (
          <Form className="tw:flex tw:flex-col tw:gap-4">
            <FormField name="username" label={t("email")}>
              {({ field }) => <Input {...field} type="email" autoComplete="username" />}
            </FormField>
            <FormField name="password" label={t("passwordLabel")}>
              {({ field }) => <Input {...field} type="password" autoComplete="current-password" />}
            </FormField>
            {failure !== undefined && <p role="alert">{failure}</p>}
            <Button type="submit" isLoading={isSubmitting}>
              {t("newSignin.continue")}
            </Button>
          </Form>
        )}
      </Formik>
    </main>
  );
}
