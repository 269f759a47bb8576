/*
 * Holds the forms that change a library: uploading files, editing an asset, and creating or
 * editing a folder. Each dialog gives its values to a useWrite, which refreshes the assets path
 * afterwards. Uploading works file by file and remembers how far each one got, so a second try
 * repeats no finished work. The edit forms compare with the values they were last based on and
 * send the differences, so that someone else's change to another field is not overwritten.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { newRequestKey, requestKeyHeader } from "@/kernel/api/request-key";
import { ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { refresh } from "@/kernel/cache/refresh";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf, withEdits } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { uploadToStorage } from "@/kernel/uploads/upload-to-storage";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, RadioField, SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { changedFields, draftOf, fieldsOf, fileFields, type AssetDraft } from "./asset-draft";
import { folderOptions } from "./folders";
import { assetsPath, CHANNELS, createAsset, foldersPath, libraryQuery, updateAsset } from "./marketing-assets";
import type { AssetScope, Folder, MarketingAsset } from "./marketing-assets";

interface DialogProps {
  scope: AssetScope;
  folders: Folder[];
  onClose: () => void;
}

/**
 * Shared by the upload and edit dialogs. It must stand inside a FormDialog, because the fields and
 * useForm take their values from the surrounding form.
 */
function AssetSettings({ folders }: Pick<DialogProps, "folders">) {
  const { t } = useTranslation("marketingAssets");
  // Read live from the form, so the date field comes and goes with the choice and is required just
  // while the asset is scheduled.
  const { visibility } = useForm<AssetDraft>().values;
  return (
    <>
      <FieldRow>
        <SelectField
          name="channel"
          label={t("channelLabel")}
          options={CHANNELS.map((value) => ({ value, label: t(`channels.${value}`) }))}
        />
        <SelectField
          name="folderId"
          label={t("folder")}
          placeholder={t("noFolder")}
          isClearable
          options={folderOptions(folders)}
        />
      </FieldRow>
      <TextAreaField name="suggestedCaption" label={t("suggestedCaption")} />
      <TagsField name="tags" label={t("tags")} />
      <RadioField
        name="visibility"
        label={t("visibility.label")}
        options={["visible", "scheduled", "hidden"].map((value) => ({ value, label: t(`visibility.${value}`) }))}
      />
      {visibility === "scheduled" && (
        <DateField name="visibleFrom" label={t("visibleFrom")} hint={t("visibleFromHint")} withTime required />
      )}
      <CheckboxField name="notifyOnGoLive" label={t("notify")} />
    </>
  );
}

/**
 * The real file input lies invisibly over the whole dashed box, so the browser itself handles both
 * a click and a drop, and the keyboard still reaches it.
 */
function FilesField() {
  const { t } = useTranslation("marketingAssets");
  const format = useFormat();
  return (
    <Field<File[]> name="files" label={t("files")} required={t("filesNeeded")}>
      {({ id, value, set }) => (
        <>
          <div className="tw:relative tw:flex tw:flex-col tw:items-center tw:gap-2 tw:rounded-card tw:border tw:border-dashed tw:border-line-field tw:p-5 tw:text-center tw:text-sm tw:text-ink-soft tw:hover:bg-hover tw:has-focus-visible:outline-2 tw:has-focus-visible:outline-accent">
            <Icon name="upload" />
            {t("dropFiles")}
            <input
              id={id}
              type="file"
              multiple
              className="tw:absolute tw:inset-0 tw:size-full tw:cursor-pointer tw:opacity-0"
              onChange={({ target }) => {
                // New picks are added to the earlier ones, so files can be gathered from several
                // places. Repeats are not filtered out; each row has its own button to remove it.
                set([...value, ...(target.files ?? [])]);
                // Browsers fire no change event when the same file is picked again, so the input
                // is emptied to let a removed file be added back. This must follow the line above,
                // as emptying the input also clears its file list.
                target.value = "";
              }}
            />
          </div>
          {value.map((file, place) => (
            <div key={place} className="tw:flex tw:items-center tw:gap-2 tw:text-sm">
              <span className="tw:grow tw:truncate">{file.name}</span>
              <span className="tw:shrink-0 tw:text-ink-soft">{format.bytes(file.size)}</span>
              <Button
                variant="transparent"
                size="icon"
                aria-label={t("removeFile", { name: file.name })}
                startIcon={<Icon name="trash" />}
                onClick={() => set(value.toSpliced(place, 1))}
              />
            </div>
          ))}
        </>
      )}
    </Field>
  );
}

/**
 * The record of steps lives as long as this dialog does. Trying again in the open dialog resumes;
 * closing it and starting over does not.
 */
export function UploadDialog({ scope, folders, folderId, onClose }: DialogProps & { folderId: string | null }) {
  const { t } = useTranslation("marketingAssets");
  const [progress, setProgress] = useState(0);
  // After a failure, another try goes on where each file had got to.
  const [steps] = useState(() => new WeakMap<File, { key: string; fileUrl?: string; isSaved?: boolean }>());

  // Takes one file through upload and create, noting each result in its step. If the second of
  // three files fails, the next try passes over the first, resumes the second where it stopped and
  // then starts the third.
  async function add(file: File, draft: AssetDraft, onProgress: (percent: number) => void) {
    // Steps are found by the File object itself, not by its name, so two files with the same name
    // are kept apart. The request key is made once and stays with the file.
    const step = steps.get(file) ?? { key: newRequestKey() };
    steps.set(file, step);
    if (step.isSaved) return;
    // With `??=` the upload runs only while no address is stored, so a file whose create failed is
    // not uploaded again. When the upload fails, the library is refreshed first, because earlier
    // files of the batch may already be saved; the throw then stops the batch with a message
    // naming the file.
    step.fileUrl ??= await uploadToStorage(file, onProgress).catch(() => {
      void refresh({ path: assetsPath(scope) });
      throw new ShownFailure(t("uploadFailed", { name: file.name }));
    });
    // Drops the last extension only: "spring.final.png" becomes "spring.final", and a name without
    // a dot stays whole.
    const title = file.name.replace(/\.[^.]+$/, "");
    // The title replaces the draft's own, as one set of settings serves the whole batch. Later
    // entries win, so what is read from the file outranks the form, and the stored address
    // outranks both.
    const fields = { ...fieldsOf({ ...draft, title }), ...(await fileFields(file)), fileUrl: step.fileUrl };
    // A repeated create carries the same key as the first, which marks it as the same request if
    // the earlier answer was lost on the way.
    await createAsset(scope, fields, { headers: requestKeyHeader(step.key) });
    // Set after the create has succeeded; setting it sooner would make the next try skip a file
    // that was never saved.
    step.isSaved = true;
  }
  // Files go one after another, and the first failure ends the loop. Progress covers the batch:
  // with four files, the third at 50 percent gives (2 * 100 + 50) / 4 = 62.5.
  const upload = useWrite({
    async write({ files, ...draft }: AssetDraft & { files: File[] }) {
      for (const [place, file] of files.entries())
        await add(file, draft, (percent) => setProgress((place * 100 + percent) / files.length));
    },
    refreshes: { path: assetsPath(scope) },
    success: (_, { files }) => t("uploaded", { count: files.length }),
  });

  return (
    <FormDialog
      title={t("upload")}
      submitLabel={t("upload")}
      draftName={false}
      initialValues={{ ...draftOf({ folderId }), files: [] as File[] }}
      staysWhileSubmitting
      onSubmit={upload}
      onClose={onClose}
    >
      <FilesField />
      {upload.isPending && <ProgressBar value={progress} ariaLabel={t("uploading")} />}
      <AssetSettings folders={folders} />
    </FormDialog>
  );
}

/**
 * Edits one asset. Visibility and its date are declared undivided, because a scheduled state makes
 * no sense with a date taken from another version.
 */
export function AssetDialog({ scope, folders, asset, onClose }: DialogProps & { asset: MarketingAsset }) {
  const { t } = useTranslation("marketingAssets");
  const library = libraryQuery(scope, "manage");
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", AssetDraft>) {
      // Compares with `saved`, the values the form is based on, so untouched fields are not sent.
      const changes = changedFields(saved, values);
      // Tags are sent as a whole list, so sending this form's list as it stands could drop a tag
      // added elsewhere in the meantime. The newest tags are looked up, and withEdits gets them
      // along with the list the form began with and the one now wanted. fetchQuery asks the server
      // unless the cached library still counts as fresh; if the asset is no longer listed, the
      // saved tags stand in.
      if (changes.tags) {
        const { assets } = await queryClient.fetchQuery(library);
        const { tags } = assets.find(({ id }) => id === asset.id) ?? saved;
        changes.tags = withEdits({ tags }, { tags: saved.tags }, { tags: changes.tags }).tags;
      }
      return updateAsset(scope, asset.id, changes);
    },
    refreshes: { path: assetsPath(scope) },
    success: t("assetSaved"),
  });
  return (
    <FormDialog
      title={t("editAsset")}
      draftPlace={`asset/${asset.id}`}
      initialValues={draftOf(asset)}
      undivided={[["visibility", "visibleFrom"]]}
      now={asListed({ ...library, select: ({ assets }) => assets }, asset, (saved) => {
        // Tags are kept out of the comparison with the listed asset, since the save above
        // reconciles them by itself.
        const { tags: _, ...draft } = draftOf(saved);
        return draft;
      })}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <TextField name="title" label={t("assetTitle")} isFirst />
      <TextAreaField name="description" label={t("description")} rows={2} />
      <AssetSettings folders={folders} />
    </FormDialog>
  );
}

/**
 * Creates a folder when the one given has no id and edits it otherwise; the title, the button and
 * the request all follow from that.
 */
export function FolderDialog({ scope, folders, folder, onClose }: DialogProps & { folder: Partial<Folder> }) {
  const { t } = useTranslation("marketingAssets");
  // The select works with a blank string where the folder has no parent, and toBody turns it back
  // into null for the server.
  const valuesOf = ({ name = "", parentFolderId }: Partial<Folder>) => ({ name, parentFolderId: parentFolderId ?? "" });
  type Values = ReturnType<typeof valuesOf>;
  // Saved and new values both pass through here before they are compared, so a space typed after
  // the name does not count as a change.
  const toBody = ({ name, parentFolderId }: Values) => ({
    name: name.trim(),
    parent_folder_id: parentFolderId || null,
  });
  const save = useWrite({
    async write({ values, saved }: Record<"values" | "saved", Values>, attempt) {
      const path = foldersPath(scope);
      // Creating sends the full body and passes `attempt` on to the client; a comparison would be
      // pointless with nothing stored yet.
      if (!folder.id) return apiClient.post(path, toBody(values), attempt);
      const changes = changesOf(toBody(saved), toBody(values));
      // With no differences the write finishes without a request, so an empty patch is never sent.
      return Object.keys(changes).length ? apiClient.patch(`${path}/${folder.id}`, changes) : undefined;
    },
    refreshes: { path: assetsPath(scope) },
    success: t("folderSaved"),
  });
  // The same valuesOf shapes the initial values and the listed folder, so the form compares like
  // with like.
  return (
    <FormDialog
      title={t(folder.id ? "editFolder" : "createFolder")}
      submitLabel={folder.id ? undefined : t("createFolder")}
      draftName={false}
      initialValues={valuesOf(folder)}
      now={asListed({ ...libraryQuery(scope, "manage"), select: (library) => library.folders }, folder, valuesOf)}
      onSubmit={(values, { saved }) => save({ values, saved })}
      onClose={onClose}
    >
      <TextField name="name" label={t("folderName")} required isFirst />
      <SelectField
        name="parentFolderId"
        label={t("inFolder")}
        placeholder={t("noFolder")}
        isClearable
        options={folderOptions(folders, folder.id)}
      />
    </FormDialog>
  );
}
