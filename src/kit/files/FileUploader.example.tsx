/*
 * Shows the uploader in four states side by side. Only the first reacts to a pick, keeping an
 * object URL as its value; the others have fixed props for a running upload, a failed one and a
 * stored archive.
 */
import { useState } from "react";
import { FileUploader } from "./FileUploader";

/**
 * UploadInProgress requires both callbacks, so these do nothing.
 */
const idle = { cancel: () => {}, retry: () => {} };

export default function FileUploaderExample() {
  const [address, setAddress] = useState("");
  return (
    <div className="tw:grid tw:gap-4 tw:md:grid-cols-2 tw:xl:grid-cols-4">
      <FileUploader
        filetype="image"
        label="Poster"
        subLabel="PNG or JPEG, at least 1080 px wide"
        value={address}
        onFileSelect={(file) => setAddress(URL.createObjectURL(file))}
        onRemove={() => setAddress("")}
      />
      <FileUploader upload={{ ...idle, uploading: true, progress: 62 }} />
      <FileUploader upload={{ ...idle, failed: true }} error="Required" />
      <FileUploader filetype="archive" value="/files/press-kit.zip" onRemove={() => {}} />
    </div>
  );
}
