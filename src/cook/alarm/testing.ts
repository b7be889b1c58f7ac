/** A WAV file of silence, or of a loud tone that alternates every sample, so long and with so many bytes a second. */
export function wavFile(seconds: number, { name = "alarm.wav", type = "audio/wav", bytesPerSecond = 8000 } = {}): File {
  const size = Math.floor(seconds * bytesPerSecond);
  const header = new DataView(new ArrayBuffer(44));
  const write = (at: number, text: string) => {
    for (const [offset, letter] of [...text].entries()) header.setUint8(at + offset, letter.charCodeAt(0));
  };
  write(0, "RIFF");
  header.setUint32(4, 36 + size, true);
  write(8, "WAVEfmt ");
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, bytesPerSecond, true);
  header.setUint32(28, bytesPerSecond, true);
  header.setUint16(32, 1, true);
  header.setUint16(34, 8, true);
  write(36, "data");
  header.setUint32(40, size, true);
  return new File([header, new Uint8Array(size).fill(128)], name, { type });
}

/** An MP3 file of silence: frames of 1,152 samples that hold nothing behind their headers. */
export function mp3File(seconds: number): File {
  const frame = new Uint8Array(417);
  frame.set([0xff, 0xfb, 0x90, 0x00]);
  const frames = Array.from({ length: Math.ceil((seconds * 44_100) / 1152) }, () => frame);
  return new File(frames, "alarm.mp3", { type: "audio/mpeg" });
}
