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
