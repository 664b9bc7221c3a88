; The installer for Windows. installers/build passes VERSION, PROGRAM (the folder of the published program) and the name of the result.
;
; Started as usual, it installs Lumora for the current user and asks for no password. Started by an administrator ("Run as administrator"),
; it installs Lumora for all users. /S installs without a window: exit code 2 then means that Lumora is open, or that a file can't be written.
!include LogicLib.nsh
Target amd64-unicode
SetCompressor /SOLID lzma
RequestExecutionLevel user
ManifestDPIAware true
XPStyle on
Name "Lumora"
BrandingText "Lumora ${VERSION}"
ShowInstDetails nevershow
ShowUninstDetails nevershow
; A file that can't be written ends the installation. By default, /S would leave it out and report success.
AllowSkipFiles off
Icon "../src/Lumora/Lumora.ico"
UninstallIcon "../src/Lumora/Lumora.ico"
; The user can't choose the folder, because removal deletes everything in it.
Page instfiles
UninstPage uninstConfirm
UninstPage instfiles
LoadLanguageFile "${NSISDIR}/Contrib/Language files/English.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/French.nlf"
LoadLanguageFile "${NSISDIR}/Contrib/Language files/Arabic.nlf"
!define ENTRY "Software\Microsoft\Windows\CurrentVersion\Uninstall\Lumora"

; Also runs before an upgrade, so that no files of the older version stay.
!macro RemoveProgram
  ; Showing the name of each of the 5,000 files would take half a minute.
  SetDetailsPrint none
  again:
  ClearErrors
  ; Windows doesn't delete the file of an open program.
  Delete "$INSTDIR\Lumora.exe"
  ${If} ${Errors}
    MessageBox MB_RETRYCANCEL "Lumora is open. Close it, then try again.$\r$\nLumora est ouvert. Fermez-le, puis réessayez.$\r$\nلومورا مفتوح. يرجى إغلاقه ثم إعادة المحاولة." /SD IDCANCEL IDRETRY again
    SetErrorLevel 2
    Quit
  ${EndIf}
  RMDir /r "$INSTDIR"
!macroend

Function .onInit
  ; Not $LOCALAPPDATA\Lumora: Windows ignores case, so that is the data folder, with the family's results.
  StrCpy $INSTDIR "$LOCALAPPDATA\Programs\Lumora"
  UserInfo::GetAccountType
  Pop $0
  ${If} $0 == "Admin"
    SetShellVarContext all
    StrCpy $INSTDIR "$PROGRAMFILES64\Lumora"
  ${EndIf}
FunctionEnd

Section
  !insertmacro RemoveProgram
  SetOutPath "$INSTDIR"
  File /r "${PROGRAM}/*"
  WriteUninstaller "$INSTDIR\Uninstall.exe"
  CreateShortcut "$SMPROGRAMS\Lumora.lnk" "$INSTDIR\Lumora.exe"
  CreateShortcut "$SMPROGRAMS\Lumora Editor.lnk" "$INSTDIR\Lumora.exe" "--editor"
  WriteRegStr SHCTX "${ENTRY}" "DisplayName" "Lumora"
  WriteRegStr SHCTX "${ENTRY}" "DisplayVersion" "${VERSION}"
  WriteRegStr SHCTX "${ENTRY}" "DisplayIcon" "$INSTDIR\Lumora.exe"
  WriteRegStr SHCTX "${ENTRY}" "UninstallString" '"$INSTDIR\Uninstall.exe"'
  ; An administrator's Lumora would have an administrator's rights and data.
  ${If} $0 != "Admin"
  ${AndIfNot} ${Silent}
    SetAutoClose true
    Exec '"$INSTDIR\Lumora.exe"'
  ${EndIf}
SectionEnd

Function un.onInit
  ${If} $INSTDIR == "$PROGRAMFILES64\Lumora"
    SetShellVarContext all
    UserInfo::GetAccountType
    Pop $0
    ${If} $0 != "Admin"
      ExecShell "runas" "$INSTDIR\Uninstall.exe"
      Quit
    ${EndIf}
  ${Else}
    ; Otherwise a copy of Uninstall.exe in another folder would delete that folder.
    StrCpy $INSTDIR "$LOCALAPPDATA\Programs\Lumora"
  ${EndIf}
FunctionEnd

; Leaves the data folder as it is.
Section un.Lumora
  !insertmacro RemoveProgram
  Delete "$SMPROGRAMS\Lumora.lnk"
  Delete "$SMPROGRAMS\Lumora Editor.lnk"
  DeleteRegKey SHCTX "${ENTRY}"
SectionEnd
