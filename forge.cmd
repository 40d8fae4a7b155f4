@echo off
rem Makes missing pictures and sounds. forge sheet NAME draws an overview of the pictures.
set start=tools\Forge
set build=Debug
set waits=
"%~dp0tools\run.cmd" %*
